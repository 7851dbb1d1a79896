/*
 * Draws the small panels that screens share: figure cards, bars, status counts and lines that open
 * a record. A status board has its records counted by `countBars`, which names and tones each
 * value, and hands the result to `Bars` for drawing. Record lines stand apart from that path and
 * lead to the record's drawer. Nothing here loads data or keeps state; callers pass in rows they
 * already have.
 */
import type { RecordType } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatNumber } from '#core/money.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { KpiCard, type KpiCardProps, KpiStrip } from '#ui/display/kpi-card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { label, statusLook } from './display.ts';
import { openRecord } from './openers.ts';

/**
 * The label is also the key, so two cards of one strip must not share it.
 */
export function Kpis({ cards, compact }: { cards: readonly KpiCardProps[]; compact?: boolean }) {
  return (
    <KpiStrip compact={compact}>
      {cards.map((card) => (
        <KpiCard key={card.label} {...card} />
      ))}
    </KpiStrip>
  );
}

export interface Bar {
  label: string;
  amount: number;
  /** In place of the amount, for one with a unit of its own. */
  display?: string | undefined;
  tone?: Tone | undefined;
}

/**
 * The least share of the full width that an amount other than 0 gets, so that it stays visible
 * beside a large one.
 */
const SHORTEST_BAR = 0.03;

export function Bars({ rows, money }: { rows: readonly Bar[]; money?: boolean }) {
  if (rows.length === 0)
    return <EmptyState compact>{lang('No chart data yet.', 'Bado hakuna takwimu za chati.')}</EmptyState>;
  // The largest amount fills the bar. With 200, 50 and 2 the shares are 1, 0.25 and 0.03, the last
  // raised from 0.01, while an amount of 0 stays 0. The fallback to 1 avoids dividing by zero when
  // no amount is above 0.
  const scale = Math.max(...rows.map(({ amount }) => amount), 0) || 1;
  return (
    <Stack gap="small">
      {rows.map((row) => (
        <Progress
          label={row.label || '-'}
          value={row.amount && Math.max(row.amount / scale, SHORTEST_BAR)}
          max={1}
          tone={row.tone}
          detail={row.display ?? (money ? formatMoney(row.amount) : formatNumber(row.amount))}
        />
      ))}
    </Stack>
  );
}

/** One bar for each value of a field, the commonest first. */
export function countBars<Row>(rows: readonly Row[], valueOf: (row: Row) => string | undefined): Bar[] {
  // A missing or blank value is counted under 'unknown': open, open and a blank give open 2,
  // unknown 1. The sort is stable, so values with equal counts keep the order in which they first
  // appeared.
  return [...Map.groupBy(rows, (row) => valueOf(row) || 'unknown')]
    .map(([value, own]) => ({ label: label(value), tone: statusLook(value).tone, amount: own.length }))
    .sort((first, second) => second.amount - first.amount);
}

export function StatusBoard({
  title,
  records,
}: {
  title: string;
  records: readonly { status?: string | undefined }[];
}) {
  // Having no records is settled here, since `Bars` would answer an empty list with words about
  // chart data.
  return (
    <Stack gap="small">
      <strong>
        {title} <span class="muted figure">{formatNumber(records.length)}</span>
      </strong>
      {records.length > 0 ? (
        <Bars rows={countBars(records, (record) => record.status)} />
      ) : (
        <p class="muted">{lang('No records', 'Hakuna rekodi')}</p>
      )}
    </Stack>
  );
}

/** One line that opens a record. */
export interface RecordLine {
  type: RecordType;
  id: string;
  text: string;
  detail?: string | undefined;
  badge?: BadgeLook | undefined;
}

export function RecordLines({
  lines,
  most = 10,
  empty,
}: {
  lines: readonly RecordLine[];
  /**
   * Lines beyond this number are cut before any item is built, so callers must put the ones that
   * matter first.
   */
  most?: number;
  empty?: string;
}) {
  return (
    <ShortList most={most} empty={empty ?? lang('No records yet.', 'Bado hakuna rekodi.')}>
      {lines.slice(0, most).map(({ type, id, text, detail, badge }) => (
        <Item
          title={text}
          detail={detail}
          trailing={badge && <Badge tone={badge.tone}>{badge.label}</Badge>}
          onClick={() => openRecord(type, id)}
        />
      ))}
    </ShortList>
  );
}
