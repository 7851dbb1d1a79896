/*
 * Shows the details of one record in a side drawer: a lead, a list of facts, the caller's own
 * content and the raw data folded at the end. `openInfoDrawer` opens it from a description, and
 * `factOf` turns each row into a fact or drops it.
 */
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Facts } from '#ui/display/facts.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import './info-drawer.css';

export type InfoRow = readonly [label: string, value: string | number | boolean | null | undefined];

interface InfoDrawerProps {
  /** What the record is, as "Ad account". */
  kind: string;
  title: string;
  /** A row without a value is left out. */
  rows: readonly InfoRow[];
  /** Shown folded, as technical details. */
  raw?: unknown;
  rawLabel?: string;
  lead?: ComponentChildren;
  footer?: ComponentChildren;
  children?: ComponentChildren;
}

/**
 * Length in characters from which a fact is marked wide.
 */
const WIDE_FROM = 35;

function factOf([label, value]: InfoRow) {
  // This answer is used for booleans only. False therefore shows as "no" and 0 as "0", while null,
  // undefined, empty text and a bare dash drop the row.
  const answer = value ? WORDS.yes() : WORDS.no();
  const text = typeof value === 'boolean' ? answer : String(value ?? '');
  return !['', '-', '—'].includes(text) && { label, value: text, wide: text.length >= WIDE_FROM };
}

/** A moment as the rest of the product writes it. A server that words it itself is left alone. */
export const stampText = (moment = '') => (/^\d{4}-\d\d-\d\dT/.test(moment) ? formatDateTime(moment) : moment);

export function DrawerSection({ title, children }: { title: string; children: ComponentChildren }) {
  return (
    <Stack gap="tight">
      <h3>{title}</h3>
      <div>{children}</div>
    </Stack>
  );
}

export function InfoDrawer({ kind, title, rows, raw, rawLabel, lead, footer, children }: InfoDrawerProps) {
  // An empty object or array has nothing to unfold and is left out, but a plain 0 or false is
  // still shown.
  const hasRaw = raw != null && (typeof raw !== 'object' || Object.keys(raw).length > 0);
  return (
    <Drawer title={title} description={kind} size="small" footer={footer}>
      <Stack gap="large">
        {lead}
        <Facts facts={rows.map(factOf)} />
        {children}
        {hasRaw && (
          <details class="ads-raw">
            <summary>{rawLabel ?? lang('Technical details', 'Maelezo ya kiufundi')}</summary>
            <pre>{JSON.stringify(raw, null, 2)}</pre>
          </details>
        )}
      </Stack>
    </Drawer>
  );
}

/**
 * The description is built with `close` in hand, so a button in the footer or content can shut the
 * drawer.
 */
export const openInfoDrawer = (describe: (close: () => void) => InfoDrawerProps) =>
  openDialog((close) => <InfoDrawer {...describe(() => close())} />);
