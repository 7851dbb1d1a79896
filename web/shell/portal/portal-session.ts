import { type ReadonlySignal, signal } from '@preact/signals';

interface PortalSessionOptions {
  /** The storage key of the token. */
  key: string;
  /** With `tab` the session ends when the tab closes. */
  keptFor: 'tab' | 'device';
  /** The query key under which a link hands a token over. It leaves the address bar and the history at once. */
  handOver?: string;
}

/** The token of someone who signs in apart from staff. */
export interface PortalSession {
  token: ReadonlySignal<string | null>;
  keep: (token: string) => void;
  forget: () => void;
  /** Another tab has signed out, or in as someone else. */
  isOutdated: () => boolean;
}

export function createPortalSession({ key, keptFor, handOver }: PortalSessionOptions): PortalSession {
  const token = signal<string | null>(null);

  /** Where storage is blocked, the token lasts as long as the page. */
  function stored<Value>(use: (storage: Storage) => Value): Value | undefined {
    try {
      return use(keptFor === 'tab' ? sessionStorage : localStorage);
    } catch {
      return undefined;
    }
  }

  function keep(next: string) {
    stored((storage) => storage.setItem(key, next));
    token.value = next;
  }

  const readToken = () => stored((storage) => storage.getItem(key)) ?? null;
  const handedOver = handOver && takeFromAddress(handOver);
  if (handedOver) keep(handedOver);
  else token.value = readToken();

  return {
    token,
    keep,
    forget() {
      stored((storage) => storage.removeItem(key));
      token.value = null;
    },
    isOutdated: () => readToken() !== token.peek(),
  };
}

function takeFromAddress(name: string): string | null {
  const address = new URL(location.href);
  const value = address.searchParams.get(name);
  address.searchParams.delete(name);
  if (value !== null) history.replaceState(null, '', address);
  return value;
}
