/*
 * Sends web requests through one libcurl multi handle that is driven from the frame's messages.
 * Send turns a request into a Transfer, which holds the request, the reply, the promise and the
 * curl handle, and gives back the promise's future. Once a frame Move drops stopped transfers and
 * lets curl work; within that call OnBytes and OnProgress fill the Transfer. A finished one is
 * taken off the list by Take, and Finish sorts its outcome and resolves the promise.
 */
#include "engine/web/Web.h"

#include "base/Frame.h"

#include <curl/curl.h>

#include <strings.h>

#include <algorithm>
#include <memory>

namespace engine {

namespace {

constexpr long longestConnecting = 15;  // seconds

struct Free {
    void operator()(CURL* curl) const { curl_easy_cleanup(curl); }
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
    void operator()(CURLU* address) const { curl_url_cleanup(address); }
};

// Curl keeps bare pointers into this: to the struct itself, to the error buffer and to the bytes
// of the body. So it lives on the heap and must not move or change its request while curl works.
// The headers stand before the handle because members die in reverse order, and the handle has to
// go before the list it uses.
struct Transfer {
    WebRequest request;
    WebReply reply;
    base::Promise<WebReply> promise;
    size_t received = 0;
    std::unique_ptr<curl_slist, Free> headers;
    std::unique_ptr<CURL, Free> curl;
    char error[CURL_ERROR_SIZE] = "";
};

void Receive(Transfer& transfer, std::string_view bytes, bool areFirst) {
    const WebRequest& request = transfer.request;
    if (areFirst && request.onLength) {
        curl_off_t length = -1;
        curl_easy_getinfo(transfer.curl.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        // Curl gives -1 if the server named no length, and then nobody is told. A larger claim is
        // cut to the limit: with the default, an announced gigabyte is told as 268435456 bytes.
        if (length >= 0) request.onLength(std::min(size_t(length), request.longest));
    }
    if (request.sink) {
        request.sink(bytes);
    } else {
        transfer.reply.body += bytes;
    }
}

// Curl calls this from C code, so no exception may leave it. Any return other than the count makes
// curl break off with a write error, which Finish reports as a ConnectionError, even if the status
// was 200.
size_t OnBytes(char* bytes, size_t, size_t count, void* to) {
    auto& transfer = *static_cast<Transfer*>(to);
    transfer.received += count;
    // Counted before the piece is passed on, so the sink never gets more than the limit. Pieces
    // that it got earlier stay with it, though, and the request still fails.
    if (transfer.received > transfer.request.longest) return 0;
    try {
        Receive(transfer, {bytes, count}, transfer.received == count);
        return count;
    } catch (...) {
        base::LogException(std::current_exception(), "an answer from the web");
        return 0;
    }
}

int OnProgress(void* to, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
    // The total is 0 as long as the length is unknown, and the progress then stays as it is. 50 of
    // 200 bytes give 0.25. Returning anything but 0 would end the transfer.
    if (total > 0) static_cast<Transfer*>(to)->promise.SetProgress(float(double(now) / double(total)));
    return 0;
}

std::unique_ptr<CURL, Free> MakeCurl(Transfer& transfer) {
    std::unique_ptr<CURL, Free> owned(curl_easy_init());
    CURL* curl = owned.get();
    const WebRequest& request = transfer.request;
    curl_easy_setopt(curl, CURLOPT_URL, request.address.c_str());
    // Nothing that comes from outside may lead to a file of this device.
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(curl, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, longestConnecting);
    // Curl counts in whole milliseconds: 2.5 seconds become 2500. A timeout of 0 stays 0, which
    // means no limit to curl, but the limit for connecting still holds.
    curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
    curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, transfer.error);
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, transfer.headers.get());
    if (request.method == "HEAD") {
        curl_easy_setopt(curl, CURLOPT_NOBODY, 1L);
    } else if (request.method != "GET") {
        // POSTFIELDS makes it a POST, and CUSTOMREQUEST only replaces the word that is sent. A PUT
        // therefore goes out with its body just as a POST does.
        if (request.method != "POST") curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        // The size is given because a body may hold zero bytes, at which curl would otherwise
        // stop. Curl doesn't copy the bytes, so the request must keep them until the transfer has
        // ended.
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.data());
    }
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, OnBytes);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, OnProgress);
    curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &transfer);
    return owned;
}

// Left to itself, the library calls every body a form.
void NameContent(WebRequest& request) {
    // Names of headers ignore case, so "content-type: text/plain" counts too. 13 is the length of
    // the name with its colon.
    const auto names = [](const std::string& header) { return strncasecmp(header.c_str(), "Content-Type:", 13) == 0; };
    if (request.body.empty() || std::ranges::any_of(request.headers, names)) return;
    request.headers.push_back("Content-Type: application/octet-stream");
}

// Makes a text fit for a form: "a b&c" becomes "a%20b%26c". The result belongs to curl and has to
// be freed by it.
std::string Escaped(const std::string& text) {
    const std::unique_ptr<char, decltype(&curl_free)> escaped(curl_easy_escape(nullptr, text.c_str(), int(text.size())),
                                                              &curl_free);
    return escaped.get();
}

// All requests under way. They move on once a frame, without ever waiting.
class Transfers : public base::Object {
public:
    Transfers() : _curl(curl_multi_init()) { base::Frame::Messages.Add(this, &Transfers::Move); }
    // Each handle must leave the multi handle before that is cleaned up, and Take sees to it. The
    // promises of these transfers are never resolved here.
    ~Transfers() override {
        while (!_transfers.empty()) Take(_transfers.size() - 1);
        curl_multi_cleanup(_curl);
    }

    base::Async<WebReply> Add(WebRequest request) {
        auto transfer = std::make_unique<Transfer>();
        transfer->request = std::move(request);
        NameContent(transfer->request);
        for (const auto& header : transfer->request.headers) {
            // Appending returns the head of the same list. Without the release, reset would free
            // the very list that it is given.
            transfer->headers.reset(curl_slist_append(transfer->headers.release(), header.c_str()));
        }
        transfer->curl = MakeCurl(*transfer);
        auto future = transfer->promise.Future();
        curl_multi_add_handle(_curl, transfer->curl.get());
        _transfers.push_back(std::move(transfer));
        return future;
    }

private:
    void Move() {
        if (_transfers.empty()) return;
        // Backwards, since Take erases at i and moves up those behind it. It comes before curl
        // works, so a request stopped since the last frame gets no more bytes.
        for (size_t i = _transfers.size(); i-- > 0;) {
            if (_transfers[i]->promise.Future().IsDone()) Take(i);  // somebody has stopped it
        }
        int running = 0, left = 0;
        curl_multi_perform(_curl, &running);
        while (CURLMsg* message = curl_multi_info_read(_curl, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            // Copied now, because the message is no longer valid once Take removes its handle.
            const CURLcode result = message->data.result;
            for (size_t i = 0; i < _transfers.size(); i++) {
                if (_transfers[i]->curl.get() != message->easy_handle) continue;
                // The transfer leaves the list before its promise resolves, so a Send made in
                // answer to that finds the list in order. The index means nothing after this,
                // hence the break.
                Finish(*Take(i), result);
                break;
            }
        }
    }

    std::unique_ptr<Transfer> Take(size_t index) {
        auto transfer = std::move(_transfers[index]);
        _transfers.erase(_transfers.begin() + long(index));
        curl_multi_remove_handle(_curl, transfer->curl.get());
        return transfer;
    }

    // A fault of curl goes before the status: a 404 that breaks off midway is a ConnectionError, a
    // complete one a ProtocolError with "HTTP 404". Statuses below 400 are a success if curl has
    // no complaint.
    static void Finish(Transfer& transfer, CURLcode result) {
        WebReply& reply = transfer.reply;
        long status = 0;
        curl_easy_getinfo(transfer.curl.get(), CURLINFO_RESPONSE_CODE, &status);
        reply.status = int(status);
        const char* type = nullptr;
        curl_easy_getinfo(transfer.curl.get(), CURLINFO_CONTENT_TYPE, &type);
        reply.contentType = type ? type : "";
        if (result != CURLE_OK) {
            reply.result = WebReply::Result::ConnectionError;
            // Curl doesn't fill the buffer for every fault; its general text for the code then has
            // to do.
            reply.error = *transfer.error ? transfer.error : curl_easy_strerror(result);
        } else if (status >= 400) {
            reply.result = WebReply::Result::ProtocolError;
            reply.error = "HTTP " + std::to_string(status);
        }
        transfer.promise.Resolve(std::move(reply));
    }

    CURLM* _curl;
    std::vector<std::unique_ptr<Transfer>> _transfers;
};

}  // namespace

WebRequest WebRequest::Form(std::string address, const std::vector<std::pair<std::string, std::string>>& fields) {
    WebRequest request{.address = std::move(address), .method = "POST"};
    request.headers = {"Content-Type: application/x-www-form-urlencoded"};
    for (const auto& [name, value] : fields) {
        // The fields {"a", "1 2"} and {"b", "x&y"} give "a=1%202&b=x%26y". Escaping comes before
        // joining, so a & within a value can't pass for a separator.
        request.body += (request.body.empty() ? "" : "&") + Escaped(name) + "=" + Escaped(value);
    }
    return request;
}

base::Async<WebReply> Web::Send(WebRequest request) {
    // Made by the first Send, which also hooks it into the frame, and kept for all later ones.
    static Transfers transfers;
    return transfers.Add(std::move(request));
}

std::string Web::FaultIn(const std::string& address) {
    // Asked first because curl's parser accepts other protocols as well. The comparison heeds
    // case. Nothing is looked up or connected here: the parser only judges the form, such as a
    // port of 99999.
    if (!address.starts_with("http://") && !address.starts_with("https://")) return "it must begin with http://";
    const std::unique_ptr<CURLU, Free> parts(curl_url());
    const CURLUcode result = curl_url_set(parts.get(), CURLUPART_URL, address.c_str(), 0);
    return result == CURLUE_OK ? "" : curl_url_strerror(result);
}

}  // namespace engine
