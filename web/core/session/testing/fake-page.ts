import { vi } from 'vitest';
import { saveAuth } from '../session-store.ts';

export interface SentRequest {
  address: string;
  method: string;
  headers: Headers;
  body: unknown;
  keepalive: boolean | undefined;
  /** Nothing is answered until the test says so. */
  answer(body: object, status?: number): Promise<void>;
}

/** Its entries are its own properties, as in a browser. */
class FakeStorage {
  [key: string]: unknown;

  getItem(key: string) {
    return Object.hasOwn(this, key) ? this[key] : null;
  }

  setItem(key: string, value: string) {
    this[key] = value;
  }

  removeItem(key: string) {
    Reflect.deleteProperty(this, key);
  }
}

export function signInTo(tenantId: string, expiresAt?: string, userId = 'user-1'): void {
  saveAuth({ token: `token-${tenantId}`, actor: { tenantId, userId }, session: { expiresAt } });
}

/** As much of a signed-in browser page as the session needs, with fake time. Answers the list of its requests. */
export function openFakePage(): SentRequest[] {
  const sent: SentRequest[] = [];
  vi.useRealTimers();
  vi.useFakeTimers();
  vi.stubGlobal('Storage', FakeStorage);
  vi.stubGlobal('localStorage', new FakeStorage());
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('document', new EventTarget());
  vi.stubGlobal('location', new URL('https://app.vexla.test/crm/'));
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal('fetch', (address: string, { method = 'GET', headers, body, keepalive }: RequestInit = {}) => {
    const { promise, resolve } = Promise.withResolvers<Response>();
    sent.push({
      address,
      method,
      keepalive,
      headers: new Headers(headers),
      body: typeof body === 'string' ? JSON.parse(body) : undefined,
      async answer(reply, status = 200) {
        resolve(Response.json(reply, { status }));
        await vi.advanceTimersByTimeAsync(0);
      },
    });
    return promise;
  });
  signInTo('t-1');
  return sent;
}
