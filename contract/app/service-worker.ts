/** What the pages and the service worker agree on. */

export const API_CACHE = 'vexla-api';

/** Marks a reply that the worker kept from earlier, given because the server could not be reached. */
export const KEPT_REPLY_HEADER = 'x-vexla-kept';

export type PageMessage =
  /** Files that the page loaded before any worker controlled it. */
  { type: 'keep'; addresses: string[] } | { type: 'take-over' };

/** Sent by a new worker once it has taken over. On the message's port the window answers true, or that it is idle. */
export const WORK_IN_PROGRESS_QUESTION = 'vexla:work-in-progress?';

/** Such a window reloads itself when it is told to, where it stands. One of an earlier build answers false, and is sent. */
export const IDLE_ANSWER = 'idle';
export const RELOAD_MESSAGE = 'vexla:reload';
