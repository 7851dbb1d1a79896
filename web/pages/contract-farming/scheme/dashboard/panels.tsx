/*
 * Renders the panels of a workspace reply as cards. Panels drops the quick actions and gives each
 * remaining panel its heading, then PanelContent chooses the body by kind: plain text, entries, a
 * table or a grid of lanes. Entries serves the four kinds that hold rows or cards, and FlowButton
 * turns a flow named in the reply into a scheme form.
 */
import type { ComponentChildren } from 'preact';
import { ACTION_TYPES } from '#contract/farming/scheme.ts';
import type { Entry, Panel } from '#contract/farming/workspace.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { isFigureColumn } from '../../frame/figure-column.ts';
import { kept } from '../../oversight/rights.ts';
import { startSchemeForm } from '../forms/open-form.ts';
import { serverWords, withDays } from '../server-words.ts';

type Cells = (string | number | null)[];

/**
 * The key type admits undefined, so an item without a badge class can be looked up directly. It
 * gets no tone, as does a class not listed here.
 */
const BADGE_TONES = new Map<string | undefined, Tone>([
  ['warn', 'warning'],
  ['danger', 'danger'],
  ['success', 'success'],
]);

const noRecords = () => lang('No records yet.', 'Bado hakuna rekodi.');

function FlowButton({ label, flow }: { label: string; flow: string | undefined }) {
  // The flow is free text in the reply, so it is matched against the known action types before
  // use. A missing or unknown one opens the new farmer form.
  const actionType = ACTION_TYPES.find((type) => type === flow) ?? 'new-farmer';
  return kept(
    <Button size="small" onClick={() => startSchemeForm(actionType)}>
      {serverWords(label)}
    </Button>,
  );
}

interface EntriesProps<Row> {
  rows: Row[] | undefined;
  trailing?: (row: Row) => ComponentChildren;
}

function Entries<Row extends Entry>({ rows = [], trailing }: EntriesProps<Row>) {
  // The limit equals the number of rows, so no entry falls outside it.
  return (
    <ShortList most={rows.length} empty={noRecords()}>
      {rows.map((row) => (
        <Item title={row.title} detail={withDays(row.text)} trailing={trailing?.(row)} />
      ))}
    </ShortList>
  );
}

/**
 * Only text can hold a day count to reword; numbers, null and missing cells pass through
 * unchanged.
 */
const shownCell = (cell: Cells[number] | undefined) => (typeof cell === 'string' ? withDays(cell) : cell);

function PanelContent({ panel }: { panel: Panel }) {
  switch (panel.kind) {
    case 'trend':
      return <p>{panel.text}</p>;
    case 'detail':
      return <Entries rows={panel.rows} />;
    case 'queue':
      return (
        <Entries
          rows={panel.items}
          trailing={({ badge, badgeClass }) => badge && <Badge tone={BADGE_TONES.get(badgeClass)}>{badge}</Badge>}
        />
      );
    case 'attention':
      return <Entries rows={panel.items} trailing={({ action, flow }) => <FlowButton label={action} flow={flow} />} />;
    case 'table': {
      // A reply without a table, or without either list in it, yields no columns and no rows, and
      // the table falls back to its empty text.
      const { headers = [], rows = [] } = panel.table ?? {};
      // Alignment is decided from the whole column, with null and missing cells passed as empty
      // text: 12, null and 7 go in as '12', '' and '7'. Column order is what ties a header to its
      // cells, so both must keep the same index.
      const columns = headers.map((header, index) =>
        textColumn<Cells>(serverWords(header), (cells) => shownCell(cells[index]), {
          strong: index === 0,
          align: isFigureColumn(rows.map((cells) => String(cells[index] ?? ''))) ? 'end' : 'start',
        }),
      );
      return <Table<Cells> cards label={serverWords(panel.title)} rows={rows} columns={columns} empty={noRecords()} />;
    }
    case 'board':
      return (
        <Grid columns={3} align="start">
          {panel.lanes?.map(({ title, meta, cards, actionLabel, actionFlow }) => (
            <Card
              title={serverWords(title)}
              description={meta}
              footer={actionLabel && <FlowButton label={actionLabel} flow={actionFlow} />}
            >
              <Entries rows={cards} />
            </Card>
          ))}
        </Grid>
      );
    // A kind not handled above still gets its card from Panels, with a heading and no body.
    default:
      return null;
  }
}

/** The screen's heading already holds the quick actions. */
export function Panels({ panels = [] }: { panels: Panel[] | undefined }) {
  // Only a trend panel without a meta text gets the 'Live summary' description; other kinds
  // without one show none.
  return panels
    .filter(({ kind }) => kind !== 'quick_actions')
    .map((panel) => (
      <Card
        title={serverWords(panel.title) || lang('Panel', 'Paneli')}
        description={panel.meta ?? (panel.kind === 'trend' && lang('Live summary', 'Muhtasari wa sasa'))}
        flush={panel.kind === 'table'}
      >
        <PanelContent panel={panel} />
      </Card>
    ));
}
