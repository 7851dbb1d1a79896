import { AsyncLocalStorage } from 'node:async_hooks';

const caller = new AsyncLocalStorage<string>();

/** `work` answers a request that came from this network address: the connection's own, not one that a header claims. */
export function fromAddress<Outcome>(address: string, work: () => Outcome): Outcome {
  return caller.run(address, work);
}

/** Where the request that is being answered came from; empty for work that the server does by itself. */
export const callerAddress = (): string => caller.getStore() ?? '';
