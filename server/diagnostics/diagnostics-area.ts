/*
 * Takes problem reports from apps and keeps the latest ones as JSON in one table. Each field has a
 * length limit and each report at most 100 events, since the route asks for no sign-in.
 */
import * as v from 'valibot';
import { defineArea } from '../platform/area.ts';
import { servePublic } from '../platform/serve.ts';
import { defineTables } from '../platform/store/database.ts';

const REPORTS_KEPT = 500;

defineTables(`
  CREATE TABLE IF NOT EXISTS app_diagnostics (id INTEGER PRIMARY KEY, received_at TEXT NOT NULL, json TEXT NOT NULL)`);

const text = (longest: number) => v.pipe(v.string(), v.maxLength(longest));

// An app reports before anyone has signed in, so its member ids are hints for support and open nothing.
const report = v.object({
  platform: text(40),
  href: text(2000),
  userAgent: text(600),
  deviceId: text(120),
  tenantId: v.optional(text(120)),
  userId: v.optional(text(120)),
  events: v.pipe(
    v.array(v.object({ at: text(40), type: text(120), href: text(600), detail: v.optional(v.unknown()) })),
    v.maxLength(100),
  ),
});

export const diagnosticsArea = defineArea({
  modules: 'any-member',
  routes: [
    servePublic('POST /diagnostics/app', { body: report }, ({ db, body }) => {
      db.run(`INSERT INTO app_diagnostics (received_at, json) VALUES (datetime(), ?)`, JSON.stringify(body));
      // Prunes after each insert by id, not by age. If the newest id is 1200, ids up to 700 go and
      // 701 to 1200 stay, which is 500 rows.
      db.run('DELETE FROM app_diagnostics WHERE id <= (SELECT max(id) FROM app_diagnostics) - ?', REPORTS_KEPT);
      return { received: body.events.length };
    }),
  ],
});
