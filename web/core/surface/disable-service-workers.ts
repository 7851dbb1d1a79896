const BLOCKED_FLAG = '__vexlaRegisterBlocked';

async function evictWorkers(workers: ServiceWorkerContainer): Promise<void> {
  await Promise.allSettled((await workers.getRegistrations()).map((registration) => registration.unregister()));
  await Promise.allSettled((await caches.keys()).map((name) => caches.delete(name)));
}

/** An installed app takes its pages from its web bundle; a worker's cache would show old ones after an update. */
export function disableServiceWorkers(): void {
  const workers = navigator.serviceWorker;
  if (!workers || BLOCKED_FLAG in workers) return;
  Object.assign(workers, { [BLOCKED_FLAG]: true, register: () => Promise.resolve() });
  evictWorkers(workers).catch(() => {});
}
