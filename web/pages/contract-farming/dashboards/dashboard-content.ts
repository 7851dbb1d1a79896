/*
 * Finds a dashboard by its kind of record and gets the content it shows.
 */
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Dashboard, DashboardContent } from './dashboard.ts';
import { FARM_DASHBOARDS } from './farm-dashboards.ts';
import { LABOUR_DASHBOARDS } from './labour-dashboards.ts';

/**
 * Where two dashboards have the same `entityType`, the later one wins, so a labour dashboard would
 * replace a farm one.
 */
export const DASHBOARDS = new Map(
  [...FARM_DASHBOARDS, ...LABOUR_DASHBOARDS].map((dashboard) => [dashboard.entityType, dashboard]),
);

/** Says so when the record cannot be had. */
export async function loadContent(dashboard: Dashboard, id: string): Promise<DashboardContent | undefined> {
  const { entityType, load, contentOf } = dashboard;
  // A dashboard without `load` gives no reply, which does not count as a failure. `contentOf` is
  // called only after the wait, so that it can find what `load` brought.
  const reply = await load?.(id);
  const content = reply?.ok === false ? undefined : contentOf(id);
  const unloaded = lang(`Could not load ${entityType} ${id}.`, `Imeshindwa kupakia ${entityType} ${id}.`);
  if (!content) toast(load ? unloaded : lang('Not found.', 'Haikupatikana.'), 'error');
  return content;
}
