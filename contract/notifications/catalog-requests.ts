/*
 * Types three catalog calls by merging them into `Requests`; templates are listed per module, and
 * `templates` may be absent.
 */
import type { NotificationTemplate, Wording } from './catalog.ts';

declare module '#contract/requests.ts' {
  interface Requests {
    'GET /notifications/catalog': { query: { module: string }; reply: { templates?: NotificationTemplate[] } };
    'PUT /notifications/catalog/:key': { body: Wording };
    'DELETE /notifications/catalog/:key': {};
  }
}
