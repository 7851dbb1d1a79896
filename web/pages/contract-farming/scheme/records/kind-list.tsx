/*
 * Draws the list of any kind of record from its description, so a screen supplies only wording,
 * figures and filters. The screen reads the rows from the kind's source, computes its cards from
 * them and passes the remaining props down to the list, which adds columns, search and row
 * actions. The drawer is imported on click: it imports the columns from here, and a static import
 * back would close a cycle.
 */
import type { LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { farmerNameOf, type ActionType, type SchemeRecord } from '#contract/farming/scheme.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { KpiCard, type KpiCardProps, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, type Column, textColumn } from '#ui/table/columns.tsx';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { kept } from '../../oversight/rights.ts';
import { openSchemeForm } from '../forms/open-form.ts';
import { toned } from '../scheme-terms.ts';
import type { RecordKind } from './record-kinds.ts';

/**
 * Title first, then the kind's own columns, then the status. The farmer's tabs in the drawer cut
 * columns out by position, so this order must hold.
 */
export function columnsOf<Row>(kind: RecordKind<Row>): Column<Row>[] {
  return [
    textColumn(kind.noun(), kind.title, { strong: true, detail: kind.subtitle }),
    ...kind.columns(),
    badgeColumn(WORDS.status(), (row) => toned(kind.badge(row))),
  ];
}

type KindListProps<Row> = { kind: RecordKind<Row> } & Partial<RecordListProps<Row>>;

/**
 * The caller's props are spread last and so replace any default set here, such as the row click.
 * Search covers the id, title, subtitle and farmer name besides the value of each column that has
 * one.
 */
export function KindList<Row extends SchemeRecord>({ kind, ...list }: KindListProps<Row>) {
  return (
    <RecordList<Row>
      source={kind.source}
      rowKey={kind.idOf}
      columns={columnsOf(kind)}
      searchText={(row) => [
        kind.idOf(row),
        kind.title(row),
        kind.subtitle(row),
        farmerNameOf(row),
        ...kind.columns().map(({ value }) => value?.(row)),
      ]}
      rowActions={kind.actions}
      onRowClick={async (row) => (await forDialog(import('./record-drawer.tsx')))?.openRecord(kind, kind.idOf(row))}
      {...list}
    />
  );
}

interface KindScreenProps<Row> extends KindListProps<Row> {
  tab: string;
  title: string;
  description: string;
  form: { label: string; type: ActionType; icon?: LucideIcon };
  /** Asked with no rows while they load or after they failed to, when only the labels are shown. */
  figures: (rows: readonly Row[]) => KpiCardProps[];
  emptyTitle: string;
  empty: ComponentChildren;
}

export function KindScreen<Row extends SchemeRecord>(props: KindScreenProps<Row>) {
  // What is left in list still holds the kind, together with filters and search, and goes to the
  // list untouched.
  const { tab, title, description, form, figures, emptyTitle, empty, ...list } = props;
  // All loaded rows, not the filtered ones, so the cards do not change as the reader searches.
  // While this is undefined the cards keep only their labels.
  const rows = list.kind.source.data;
  useFresh(list.kind.source);
  return (
    <Screen
      id={`cf-tab-${tab}`}
      title={title}
      description={description}
      mainAction={kept({ label: form.label, icon: form.icon, run: () => openSchemeForm(form.type) })}
    >
      <KpiStrip>
        {figures(rows ?? []).map((card) => (rows ? <KpiCard {...card} /> : <KpiCard label={card.label} />))}
      </KpiStrip>
      <KindList {...list} empty={<EmptyState title={emptyTitle}>{empty}</EmptyState>} />
    </Screen>
  );
}
