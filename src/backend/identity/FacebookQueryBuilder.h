/*
 * Declares a chain of calls that return the builder itself. A path such as My comes first, then
 * Fields with its fields, then the token if there is one, and EndBuilding reads the result without
 * changing the builder.
 */
#pragma once

#include <string>

namespace Zelk {

// Puts together a question to the social graph: FacebookQueryBuilder().My().Fields().Id().Name().EndBuilding().
class FacebookQueryBuilder {
public:
    FacebookQueryBuilder& My() { return Append("me?"); }
    FacebookQueryBuilder& Friends() { return Append("me/friends?"); }
    FacebookQueryBuilder& InvitableFriends() { return Append("/me/invitable_friends?"); }

    FacebookQueryBuilder& Fields();
    FacebookQueryBuilder& Id() { return Field("id"); }
    FacebookQueryBuilder& Name() { return Field("name"); }
    FacebookQueryBuilder& Email() { return Field("email"); }
    FacebookQueryBuilder& FirstName() { return Field("first_name"); }
    FacebookQueryBuilder& LastName() { return Field("last_name"); }
    FacebookQueryBuilder& SquarePicture(int width, int height);

    FacebookQueryBuilder& AccessToken(const std::string& token);
    std::string EndBuilding() const;

private:
    FacebookQueryBuilder& Append(const std::string& text);
    FacebookQueryBuilder& Field(const std::string& name);
    // Cuts the text before the token to keep it out of the log. Without a token, find gives npos
    // and the whole query is returned.
    std::string ForLog() const { return _query.substr(0, _query.find("access_token=")); }

    std::string _query;
    // Stays true once Fields was called, and tells AccessToken to put "&" before itself.
    bool _buildingFields = false;
};

}  // namespace Zelk
