#include "NetworkTest.h"

using PingTest = NetworkTest;

TEST_F(PingTest, MeasuresHostsThatEchoAndGivesUpOnOthers) {
    play(R"(
        echo = socket.socket(socket.AF_INET, socket.SOCK_DGRAM)
        echo.bind(('127.0.0.1', 0))
        echo.settimeout(30)
        def results():
            until(lambda: calls[-1:] == ['DONE'], lambda: calls.append(C_net.GetPingResult()))
            return filter(None, taken())

        check(C_net.Ping('127.0.0.1-%d' % echo.getsockname()[1], 3, 1, 30000, includeIPv6=1), 0)
        check(C_net.GetPingResult(), '')
        for i in range(3): echo.sendto(*echo.recvfrom(100))
        result, done = results()
        host, milliseconds, replies = result.split(',')
        check((host, int(milliseconds) > 0, replies), ('127.0.0.1', True, '3'))

        hosts = ['127.0.1.%d' % i for i in range(1, 41)]
        check(C_net.Ping(';'.join(hosts) + ':7000\n', 1, 1, 20), 0)
        check(sorted(results()), sorted([host + ',0,0' for host in hosts] + ['DONE']))
        check([C_net.Ping(hosts, 0, 0, 0) for hosts in ('', ':80', 'x' * 65, 'a..b')], [-3, -3, -3, 0])
        check(results(), ['a..b,0,0', 'DONE'])
    )");
}

TEST_F(PingTest, EachLookUpAnswersItsOwnCallback) {
    play(R"(
        check(map(C_sys.GetHostByName, ['127.0.0.9', '', unknownHost]), ['127.0.0.9', '', ''])
        for host, callback in ('127.0.0.3', None), ('127.0.0.1', note('a')), ('::1', note('b')), (unknownHost, note('c')):
            C_sys.GetHostByNameAsync(host, callback)
        until(lambda: len(calls) == 3)
        check(sorted(calls), [('a', '127.0.0.1'), ('b', '::1'), ('c', '')])
    )");
}
