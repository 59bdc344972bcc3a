/*
 * Builds the query as one growing string, where fields and the token each leave a comma behind
 * that a later step removes. My().Fields().Id().Name() holds "me?fields=id,name," and EndBuilding
 * returns it without the last comma.
 */
#include "backend/identity/FacebookQueryBuilder.h"

#include "core/formats/QueryString.h"
#include "core/log/BDebug.h"

namespace Zelk {

FacebookQueryBuilder& FacebookQueryBuilder::Append(const std::string& text) {
    _query += text;
    return *this;
}

FacebookQueryBuilder& FacebookQueryBuilder::Fields() {
    _buildingFields = true;
    return Append("fields=");
}

FacebookQueryBuilder& FacebookQueryBuilder::Field(const std::string& name) {
    // Logs the mistake but still appends the name.
    if (!_buildingFields)
        BDebug::LogError(LogCat::Social, "Can not add field to {} query, specify fields= first", ForLog());
    return Append(name + ",");
}

FacebookQueryBuilder& FacebookQueryBuilder::SquarePicture(int width, int height) {
    return Field(fmt::format("picture.redirect(false).type(square).width({}).height({})", width, height));
}

FacebookQueryBuilder& FacebookQueryBuilder::AccessToken(const std::string& token) {
    if (token.empty()) return *this;
    // Turns "me?fields=id," into "me?fields=id&access_token=...,". The token therefore belongs
    // after the last field.
    if (_buildingFields && _query.ends_with(',')) _query.pop_back();
    if (_buildingFields) Append("&");
    return Append(ToQueryString({{"access_token", token}}) + ",");
}

std::string FacebookQueryBuilder::EndBuilding() const {
    // Such an ending means that nothing followed "fields=" or the path; the text is returned all
    // the same.
    if (_query.ends_with('=') || _query.ends_with('?'))
        BDebug::LogError(LogCat::Social, "Failed to build query {}", ForLog());
    return _query.ends_with(',') ? _query.substr(0, _query.size() - 1) : _query;
}

}  // namespace Zelk
