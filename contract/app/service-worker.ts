/** What the pages and the service worker agree on. */

export const API_CACHE = 'vexla-api';

/** Marks a reply that the worker kept from earlier, given because the server could not be reached. */
export const KEPT_REPLY_HEADER = 'x-vexla-kept';

export type PageMessage =
  /** Files that the page loaded before any worker controlled it. */
  { type: 'keep'; addresses: string[] } | { type: 'take-over' };

/** Sent by a new worker before it reloads a window; the window answers true or false on the message's port. */
export const WORK_IN_PROGRESS_QUESTION = 'vexla:work-in-progress?';
