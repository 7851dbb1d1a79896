/*
 * Connects the desktop page script to the test host, through `hostInvoke` for asynchronous calls
 * and a blocking POST for synchronous ones.
 */
import { startPage } from '#desktop/page/start-page.ts';

declare function hostInvoke<Answer>(channel: string, argument: unknown): Promise<Answer>;

function sendSync<Answer>(channel: string, argument: unknown): Answer {
  const request = new XMLHttpRequest();
  request.open('POST', '/__host', false);
  request.send(JSON.stringify({ channel, argument, address: location.href }));
  return JSON.parse(request.responseText);
}

// Init scripts also run in child frames and on the blank first page, which must not start the
// bridge.
if (window === top && location.protocol === 'http:') {
  startPage({
    invoke: (channel, argument) => hostInvoke(channel, argument),
    sendSync,
    on: (channel, listener) => addEventListener(channel, (event) => listener(Reflect.get(event, 'detail'))),
    expose: (name, value) => Object.assign(window, { [name]: value }),
  });
}
