import { worker } from './worker-scope.ts';

const SECOND_REQUEST_DELAY_MS = 5000;

/**
 * Replaces the earlier worker. When a page asks for something while that one is being stopped, Chromium starts it again
 * and leaves it in charge for minutes, unless it is told once more. It heeds one such repetition only.
 */
export async function takeOver(): Promise<void> {
  setTimeout(() => void worker.skipWaiting(), SECOND_REQUEST_DELAY_MS);
  await worker.skipWaiting();
}
