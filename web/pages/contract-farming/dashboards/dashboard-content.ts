import type { FarmRecord } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { findRecord } from '../store/farm-store.ts';
import { dashboardScope } from './dashboard-scope.ts';
import type { DashboardSpec } from './dashboard-specs.ts';
import { evaluate, fillTemplate } from './expressions/evaluate.ts';
import { listOf, textOf } from './expressions/values.ts';

export function liveRecord({ list }: DashboardSpec, id: string): FarmRecord | undefined {
  const record = findRecord(list, id);
  return record?.deleted ? undefined : record;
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
    sections: spec.sections.map(({ title, listExpr, columns }) => ({
      title: lang(...title),
      rows: listOf(evaluate(listExpr, scope)),
      columns: columns.map(([heading, template]) => ({
        header: lang(...heading),
        fill: (row: unknown) => fillTemplate(template, row, scope),
      })),
    })),
  };
}

export type DashboardContent = ReturnType<typeof dashboardContent>;
