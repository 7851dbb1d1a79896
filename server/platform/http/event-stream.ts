import { readable, readersLanguage } from '../language.ts';

/** Keeps proxies from closing a quiet stream, and lets a client notice one that has died. */
const HEARTBEAT_MS = 25_000;

interface EventWriter {
  send(data: object, fields?: { event?: string; id?: number }): void;
  end(): void;
}

/** A stream of server-sent events. `follow` starts sending, and answers the function that stops it. */
export function eventStream(follow: (writer: EventWriter) => () => void): Response {
  const encoder = new TextEncoder();
  // Whoever sets an event off may read another language.
  const language = readersLanguage();
  let stop: () => void;

  const body = new ReadableStream<Uint8Array>({
    start(controller) {
      const write = (frame: string) => controller.enqueue(encoder.encode(`${frame}\n\n`));
      const heartbeat = setInterval(() => write(': alive'), HEARTBEAT_MS).unref();
      const unfollow = follow({
        send(data, fields = {}) {
          const lines = Object.entries({ ...fields, data: readable(JSON.stringify(data), language) });
          write(lines.map(([name, value]) => `${name}: ${value}`).join('\n'));
        },
        end() {
          stop();
          controller.close();
        },
      });
      stop = () => {
        clearInterval(heartbeat);
        unfollow();
      };
      write(': open');
    },
    cancel: () => stop(),
  });
  return new Response(body, { headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-cache' } });
}
