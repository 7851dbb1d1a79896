import { createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';

/**
 * Collects what the driver does not tell: errors from before it can ask the page. A size that is told one frame later is
 * none, though WebKit reports it as one.
 */
const WATCH = `
  window.scriptErrors = [];
  addEventListener('error', ({ message, filename }) => {
    if (message && !message.startsWith('ResizeObserver loop')) scriptErrors.push(message + ' ' + filename);
  });
  addEventListener('unhandledrejection', ({ reason }) => scriptErrors.push('Unhandled: ' + (reason?.stack ?? reason)));`;
const WATCH_PATH = '/watch-for-errors.js';

export interface WayToServer {
  url: string;
  /** While it is cut, every request is lost. */
  isCut: boolean;
  close(): void;
}

/** Passes everything on to the server, and puts a first script into each page. */
export async function openWayTo(serverUrl: string): Promise<WayToServer> {
  const server = createServer((incoming, outgoing) => {
    if (way.isCut) {
      incoming.socket.destroy();
      return;
    }
    if (incoming.url === WATCH_PATH) {
      outgoing.setHeader('content-type', 'text/javascript').end(WATCH);
      return;
    }
    const { method, headers, url = '/' } = incoming;
    const passed = request(serverUrl + url, { method, headers: { ...headers, 'accept-encoding': 'identity' } });
    passed.on('error', () => incoming.socket.destroy());
    passed.on('response', (reply) => {
      const isPage = reply.headers['content-type']?.startsWith('text/html') && reply.statusCode === 200;
      if (!isPage) {
        outgoing.writeHead(reply.statusCode!, reply.headers);
        reply.pipe(outgoing);
        return;
      }
      const { 'content-length': _length, ...kept } = reply.headers;
      outgoing.writeHead(200, kept);
      let text = '';
      reply.setEncoding('utf8').on('data', (part: string) => (text += part));
      reply.on('end', () => outgoing.end(text.replace('<head>', `<head><script src="${WATCH_PATH}"></script>`)));
    });
    incoming.pipe(passed);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const way: WayToServer = {
    url: `http://127.0.0.1:${port}`,
    isCut: false,
    close() {
      server.closeAllConnections();
      server.close();
    },
  };
  return way;
}
