/** What the pages and the service worker agree on. */

export const API_CACHE = 'vexla-api';

export type PageMessage =
  /** Files that the page loaded before any worker controlled it. */
  { type: 'keep'; addresses: string[] } | { type: 'take-over' };

/** Sent by a new worker before it reloads a window; the window answers true or false on the message's port. */
export const WORK_IN_PROGRESS_QUESTION = 'vexla:work-in-progress?';
