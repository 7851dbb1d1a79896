import { describeRequest, readKey } from './describe-request.ts';

const MEMORY_MS = 5000;
const REMEMBERED_PATHS =
  /\/api\/(tenants\/settings|backup\/drive\/status|sms-credits\/balance|notification-settings)($|\?)/;

interface SharedRead {
  servesUntil: number;
  reply: Promise<Response>;
  /** Those who have yet to take the reply. */
  waiting: number;
}

/** Lets identical reads share the request in flight, and answers a few much-asked paths from a short memory. */
export function coalesceReads(send: typeof fetch): typeof fetch {
  const reads = new Map<string, SharedRead>();

  function startRead(key: string, reply: Promise<Response>, remembered: boolean): SharedRead {
    // A remembered reply always has a next reader.
    const read = remembered
      ? { servesUntil: Date.now() + MEMORY_MS, reply, waiting: 1 }
      : { servesUntil: Infinity, reply, waiting: 0 };
    const forget = () => reads.get(key) === read && reads.delete(key);
    reply.then(remembered ? undefined : forget, forget);
    reads.set(key, read);
    return read;
  }

  return async (input, init) => {
    const { address, method, headers } = describeRequest(input, init);
    if (!address.includes('/api/')) return send(input, init);

    // A write can change what any path answers (an SMS sent lowers the balance), so no earlier read serves after it.
    if (method !== 'GET') {
      reads.clear();
      return send(input, init).finally(() => reads.clear());
    }
    // One caller's abort must not end another's read.
    if (init?.signal || input instanceof Request) return send(input, init);

    const key = readKey(address, headers);
    const earlier = init?.cache === 'reload' ? undefined : reads.get(key);
    const read =
      earlier && Date.now() < earlier.servesUntil
        ? earlier
        : startRead(key, send(input, init), REMEMBERED_PATHS.test(address));
    read.waiting += 1;
    const reply = await read.reply;
    read.waiting -= 1;
    // A copy costs as much as the transfer itself, so the last reader, mostly the only one, takes the reply as it is.
    return read.waiting > 0 ? reply.clone() : reply;
  };
}
