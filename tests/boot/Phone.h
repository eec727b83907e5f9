// A phone with the whole game on it: a copy of this program as it is now, in a process of its own. It stands still until it is
// told to go on, so that several play one history, each time the same.
#pragma once
#include <csignal>
#include <functional>
#include <stdexcept>
#include <string>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace test {

class Phone {
public:
    ~Phone() { SwitchOff(); }

    // The game there gets each call, and answers how it stands then.
    void SwitchOn(const std::function<std::string(const std::string& call)>& game) {
        int ends[2];
        if (::socketpair(AF_UNIX, SOCK_SEQPACKET, 0, ends) != 0 || (m_process = ::fork()) < 0)
            throw std::runtime_error("this machine has no place for another game");
        m_line = ends[m_process == 0];
        ::close(ends[m_process != 0]);
        if (m_process != 0)
            return;
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        for (std::string call = Receive(); !call.empty(); call = Receive())
            Send(game(call));
        ::_exit(0);
    }
    // As phones do it: the game isn't asked.
    void SwitchOff() {
        if (!IsOn())
            return;
        ::kill(m_process, SIGKILL);
        ::waitpid(m_process, nullptr, 0);
        ::close(m_line);
        m_process = 0;
    }
    bool IsOn() const { return m_process != 0; }

    std::string Ask(const std::string& call) const {
        Send(call);
        std::string answer = Receive();
        if (answer.empty())
            throw std::runtime_error("the game has died");
        return answer;
    }

private:
    void Send(const std::string& text) const { (void)::send(m_line, text.data(), text.size(), MSG_NOSIGNAL); }
    // Nothing once the other end is gone.
    std::string Receive() const {
        char text[4096];
        return {text, size_t(std::max<ssize_t>(::recv(m_line, text, sizeof(text), 0), 0))};
    }

    pid_t m_process = 0;
    int m_line = -1;
};

} // namespace test
