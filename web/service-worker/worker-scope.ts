// The project compiles against a page's types, which cannot be mixed with a worker's. These are the few we use.

export interface WorkerEvent {
  waitUntil(work: Promise<unknown>): void;
}

export interface FetchEvent extends WorkerEvent {
  request: Request;
  /** The reply to a navigation, which the browser asked for while it was still waking the worker. */
  preloadResponse?: Promise<Response | undefined>;
  respondWith(reply: Promise<Response>): void;
}

export interface OpenWindow {
  url: string;
  focus(): Promise<unknown>;
  navigate(address: string): Promise<unknown>;
  postMessage(message: unknown, transfer: Transferable[]): void;
}

export interface InstallEvent extends WorkerEvent {
  /** Missing in older browsers. */
  addRoutes?(route: { condition: { urlPattern: string }; source: 'network' | 'cache' }): Promise<void>;
}

interface WorkerEvents {
  install: InstallEvent;
  activate: WorkerEvent;
  fetch: FetchEvent;
  notificationclick: WorkerEvent & { notification: Notification };
  message: WorkerEvent & Pick<MessageEvent, 'data'>;
}

interface WorkerScope {
  addEventListener<Name extends keyof WorkerEvents>(name: Name, listener: (event: WorkerEvents[Name]) => void): void;
  skipWaiting(): Promise<void>;
  registration: ServiceWorkerRegistration;
  clients: {
    claim(): Promise<void>;
    openWindow(address: string): Promise<unknown>;
    matchAll(options: { type: 'window'; includeUncontrolled: boolean }): Promise<OpenWindow[]>;
  };
}

declare const self: WorkerScope;

export const worker = self;
