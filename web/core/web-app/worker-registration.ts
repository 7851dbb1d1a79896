/*
 * Registers the service worker and keeps the page in step with it. `register` first listens for
 * changes of controller and for messages, then registers and watches for a newer worker, while
 * `workerState` publishes what is found. An update the user asks for runs through `applyUpdate`,
 * the waiting worker and `controllerchange`, which reloads the page.
 */
import { signal } from '@preact/signals';
import {
  IDLE_ANSWER,
  type PageMessage,
  RELOAD_MESSAGE,
  WORK_IN_PROGRESS_QUESTION,
} from '#contract/app/service-worker.ts';
import { afterFirstReads } from '#core/requests/page-reads.ts';
import { followNewVersion, hasWorkInProgress, reloadOnce } from './page-reload.ts';

export const workerState = signal({ registered: false, hasUpdate: false, controlling: false });

let registration: ServiceWorkerRegistration | undefined;
let userAskedForUpdate = false;

/**
 * `peek` reads without subscribing, so an effect that calls this is not run again by its own
 * write.
 */
function announce(changes: Partial<typeof workerState.value>): void {
  workerState.value = { ...workerState.peek(), ...changes };
}

function tell(worker: ServiceWorker | null, message: PageMessage): void {
  worker?.postMessage(message);
}

function followController(workers: ServiceWorkerContainer): void {
  // Read before any change: on a first visit the first worker to take control is no update and
  // must not cause a reload.
  const wasControlledAtLoad = workers.controller !== null;
  announce({ controlling: wasControlledAtLoad });
  workers.addEventListener('controllerchange', () => {
    announce({ controlling: workers.controller !== null, hasUpdate: false });
    if (userAskedForUpdate && wasControlledAtLoad) void reloadOnce();
  });
  workers.addEventListener('message', ({ data, ports }) => {
    // A busy page answers true and then calls `followNewVersion`, which marks a reload as due if
    // the work is still there once saves have ended. An idle page only answers.
    const isBusy = hasWorkInProgress();
    if (data === WORK_IN_PROGRESS_QUESTION) ports[0]?.postMessage(isBusy || IDLE_ANSWER);
    if (data === RELOAD_MESSAGE || (data === WORK_IN_PROGRESS_QUESTION && isBusy)) void followNewVersion();
  });
  // Messages to a page still loading are queued, and listeners added with `addEventListener` get
  // them early only after this call.
  workers.startMessages();
}

/** On a first visit the page and its files arrive before there is a worker to keep them. */
async function keepFirstVisit(workers: ServiceWorkerContainer): Promise<void> {
  // Waits for the registration that `register` makes later, so `register` must not await this
  // function.
  const { active } = await workers.ready;
  tell(active, { type: 'keep', addresses: [location.pathname] });
  // `buffered` also reports files that loaded before the observer existed.
  new PerformanceObserver((loaded) => {
    tell(active, { type: 'keep', addresses: loaded.getEntries().map(({ name }) => name) });
  }).observe({ type: 'resource', buffered: true });
}

function followUpdates(current: ServiceWorkerRegistration, workers: ServiceWorkerContainer): void {
  announce({ registered: true, hasUpdate: current.waiting !== null });
  current.addEventListener('updatefound', () => {
    const found = current.installing;
    found?.addEventListener('statechange', () => {
      // Without a controller the installed worker is the first one, not an update.
      if (found.state === 'installed' && workers.controller) announce({ hasUpdate: true });
    });
  });
}

export async function register(): Promise<void> {
  const workers = navigator.serviceWorker;
  // Mail has a worker of its own.
  if (!workers || /^\/mail(\/|$)/.test(location.pathname)) return;

  followController(workers);
  if (!workers.controller) {
    void keepFirstVisit(workers);
    // Installing fetches the sign-in page and more, which must not hold up this page's data.
    await afterFirstReads();
  }
  try {
    registration = await workers.register('/sw.js', { scope: '/', updateViaCache: 'none' });
    followUpdates(registration, workers);
  } catch (error) {
    console.warn('[vexla-pwa] sw register failed', error);
  }
}

export function lookForWorkerUpdate(): void {
  registration?.update().catch(() => {});
}

/** The user's own wish to move to the new version. */
export function applyUpdate(): void {
  userAskedForUpdate = true;
  // A waiting worker must take control before a reload helps, so that reload is left to
  // `controllerchange`.
  if (registration?.waiting) tell(registration.waiting, { type: 'take-over' });
  else void reloadOnce();
}
