import { once } from 'node:events';
import { connect, createServer, type Socket } from 'node:net';
import { setTimeout } from 'node:timers/promises';

const ONE_WAY_MS = 75;
const DOWN_BYTES_A_MS = 1600 / 8;
const UP_BYTES_A_MS = 750 / 8;
const PACKET_BYTES = 1460;
const QUIET_MS = 300;

/** One direction of the link. Its connections take turns, a packet each. */
function createLane(bytesAMs: number) {
  let freeAt = 0;

  async function carry(from: Socket, to: Socket): Promise<void> {
    let delivered = Promise.resolve();
    for await (const bytes of from.iterator({ destroyOnReturn: false })) {
      for (let start = 0; start < bytes.length; start += PACKET_BYTES) {
        const packet: Buffer = bytes.subarray(start, start + PACKET_BYTES);
        freeAt = Math.max(freeAt, performance.now()) + packet.length / bytesAMs;
        const arrival = until(freeAt + ONE_WAY_MS);
        delivered = delivered.then(() => arrival).then(() => void to.write(packet));
        // A little ahead, so that a late timer leaves no gap on the line.
        await until(freeAt - 5);
      }
    }
    await delivered;
    to.end();
  }

  return {
    carry: (from: Socket, to: Socket) => carry(from, to).catch(() => to.destroy()),
    idleFor: () => performance.now() - freeAt,
  };
}

async function until(moment: number): Promise<void> {
  if (moment > performance.now()) await setTimeout(moment - performance.now());
}

/**
 * 1.6 Mbit/s with 150 ms of latency, in front of a server. The browser's own throttling would slow only the page's
 * requests, and not the service worker's.
 */
export async function startSlowLink(serverUrl: string) {
  const target = new URL(serverUrl);
  const [up, down] = [createLane(UP_BYTES_A_MS), createLane(DOWN_BYTES_A_MS)];
  const sockets: Socket[] = [];
  const link = createServer({ noDelay: true }, (browser) => {
    const server = connect({ host: target.hostname, port: Number(target.port), noDelay: true });
    for (const socket of [browser, server]) sockets.push(socket.on('error', () => socket.destroy()));
    void Promise.all([up.carry(browser, server), down.carry(server, browser)]);
  });
  await once(link.listen(0, '127.0.0.1'), 'listening');
  const address = link.address();
  if (typeof address !== 'object' || !address) throw new Error('The slow link has no port.');

  return {
    url: `http://${target.hostname}:${address.port}`,
    async whenQuiet() {
      while (Math.min(up.idleFor(), down.idleFor()) < QUIET_MS) await setTimeout(QUIET_MS / 4);
    },
    close() {
      link.close();
      for (const socket of sockets) socket.destroy();
    },
  };
}
