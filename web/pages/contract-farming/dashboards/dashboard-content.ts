import type { FarmRecord } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { isFigureColumn } from '../frame/figure-column.ts';
import { findRecord } from '../store/farm-store.ts';
import { dashboardScope } from './dashboard-scope.ts';
import { type DashboardSpec, FARM_SPECS } from './dashboard-specs.ts';
import { evaluate, fillTemplate } from './expressions/evaluate.ts';
import { listOf, textOf } from './expressions/values.ts';
import { LABOUR_SPECS } from './labour-specs.ts';

const SAMPLED_ROWS = 20;

export const DASHBOARD_SPECS = new Map([...FARM_SPECS, ...LABOUR_SPECS].map((spec) => [spec.entityType, spec]));

export function liveRecord({ list, server }: DashboardSpec, id: string): FarmRecord | undefined {
  const held = server?.read(id).data;
  const record = list ? findRecord(list, id) : held && { ...held, id };
  return record?.deleted ? undefined : record;
}

/** Says so when the record cannot be had. */
export async function loadRecord(spec: DashboardSpec, id: string): Promise<FarmRecord | undefined> {
  const reply = await spec.server?.read(id).load();
  const record = reply?.ok === false ? undefined : liveRecord(spec, id);
  const unloaded = lang(`Could not load ${spec.entityType} ${id}.`, `Imeshindwa kupakia ${spec.entityType} ${id}.`);
  if (!record) toast(spec.server ? unloaded : lang('Not found.', 'Haikupatikana.'), 'error');
  return record;
}

/** A spec worked out for one record, for the screen and for paper alike. */
export function dashboardContent(spec: DashboardSpec, record: FarmRecord) {
  const scope = dashboardScope(record);
  const say = (expression: string) => textOf(evaluate(expression, scope));
  return {
    title: say(spec.titleExpr) || spec.entityType,
    subtitle: say(spec.subtitleExpr),
    tiles: spec.kpis.map(({ label, valueExpr, color, hint }) => ({
      label: lang(...label),
      value: say(valueExpr) || '—',
      tone: color,
      caption: hint && lang(...hint),
    })),
    sections: spec.sections.map(({ title, listExpr, columns }) => {
      const rows = listOf(evaluate(listExpr, scope));
      return {
        title: lang(...title),
        rows,
        columns: columns.map(([heading, template]) => {
          const fill = (row: unknown) => fillTemplate(template, row, scope);
          const sample = rows.slice(0, SAMPLED_ROWS).map((row) => fill(row).map(textOf).join(''));
          return { header: lang(...heading), fill, isFigure: isFigureColumn(sample) };
        }),
      };
    }),
  };
}

export type DashboardContent = ReturnType<typeof dashboardContent>;
