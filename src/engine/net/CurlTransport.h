// Carries requests over the network, all of them on one thread.
#pragma once

namespace engine {

class HttpTransport;
HttpTransport& GetCurlTransport();

} // namespace engine
