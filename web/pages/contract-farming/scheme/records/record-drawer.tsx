/*
 * Shows one record in a drawer, whatever its kind: the facts from the list columns, then the
 * details and notes its form took down. A farmer also gets a tab for each kind of related record,
 * and a click there opens a further drawer through the same function. The record is looked up by
 * id in the kind's source and not passed in, so the drawer depends on that source being loaded.
 */
import { detail, type Farmer, type SchemeRecord } from '#contract/farming/scheme.ts';
import { lang } from '#core/language.ts';
import { formatMoney, formatQuantity } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { present } from '#ui/present.ts';
import { Table } from '#ui/table/table.tsx';
import { recordsByFarmer } from '../farmer-rules.ts';
import { fieldsIn, keyOf, SCHEME_FORMS, type SchemeField } from '../forms/scheme-forms.ts';
import { toned } from '../scheme-terms.ts';
import { columnsOf } from './kind-list.tsx';
import {
  contractKind,
  farmerKind,
  inputKind,
  intakeKind,
  type RecordKind,
  settlementKind,
  visitKind,
} from './record-kinds.ts';

/** What the forms took down beside the notes, and no list has a column for. */
const FURTHER_DETAILS = new Set([
  'Price per unit',
  'Collection center',
  'Reject weight',
  'Issue flag',
  'Payment readiness',
  'Resolution',
  'Approved by',
]);

/**
 * Collected from all the forms once, when the module loads. Where two forms share a key, the later
 * form's field is the one kept.
 */
const NOTED_FIELDS = new Map(
  Object.values(SCHEME_FORMS)
    .flatMap(fieldsIn)
    .filter((field) => field.kind === 'note' || FURTHER_DETAILS.has(keyOf(field)))
    .map((field) => [keyOf(field), field]),
);

/** A chosen word in the reader's language, and a figure as figures are written. */
function valueText({ kind, terms }: SchemeField, stored: string): string {
  // Anything that is not a finite number, such as 'about 5', falls through to the last line and is
  // shown as a term's label or as it was stored.
  const figure = Number(stored);
  if (kind === 'money' && Number.isFinite(figure)) return formatMoney(figure);
  if (kind === 'number' && Number.isFinite(figure)) return formatQuantity(figure);
  return terms?.label(stored) ?? stored;
}

function factsOf<Row extends SchemeRecord>(kind: RecordKind<Row>, record: Row): Fact[] {
  // Keeps only the fields this record has text for, so an empty note leaves no blank row.
  const noted = [...NOTED_FIELDS].filter(([key]) => detail(record, key));
  return [
    { label: WORDS.reference(), value: kind.idOf(record) },
    ...kind.columns().map(({ header, cell, detail: beside }) => {
      // A column's second line, where there is one, is joined on behind a dot, since a fact has a
      // single value.
      const aside = beside?.(record);
      return { label: header, value: aside ? [cell(record, 0), ` · ${aside}`] : cell(record, 0) };
    }),
    ...noted.map(([key, field]) => ({
      label: lang(...field.label),
      value: valueText(field, detail(record, key)),
      wide: field.kind === 'note',
    })),
  ];
}

/**
 * Keeps the title, the first three columns of the kind and the status. Contracts have five columns
 * of their own, so seven in all; from index 4 on, 5 - 3 = 2 are removed, Pricing and Recovery, and
 * five remain. A kind with three columns loses none. Which columns survive therefore depends on
 * the order in the kind.
 */
function relatedTab<Row extends SchemeRecord>(kind: RecordKind<Row>, label: string, farmer: Farmer) {
  const rows = recordsByFarmer(kind.source.data ?? [])(farmer);
  const content = (
    <Table<Row>
      cards
      label={label}
      rows={rows}
      columns={columnsOf(kind).toSpliced(4, kind.columns().length - 3)}
      onRowClick={(row) => openRecord(kind, kind.idOf(row))}
      empty={lang('No records yet.', 'Bado hakuna rekodi.')}
    />
  );
  return { id: label, label, count: rows.length, content };
}

/**
 * None of these kinds is the farmer kind, so a drawer opened from a tab has only its details and
 * the nesting ends there.
 */
const farmerTabs = (farmer: Farmer) => [
  relatedTab(contractKind, lang('Contracts', 'Mikataba'), farmer),
  relatedTab(inputKind, lang('Inputs', 'Pembejeo'), farmer),
  relatedTab(visitKind, lang('Visits', 'Ziara'), farmer),
  relatedTab(intakeKind, lang('Intakes', 'Mapokezi'), farmer),
  relatedTab(settlementKind, lang('Settlements', 'Malipo'), farmer),
];

export function openRecord<Row extends SchemeRecord>(kind: RecordKind<Row>, id: string): void {
  // Ids are compared through the kind, as the list does for its row keys. An id that matches no
  // row leaves the drawer with its missing text.
  const source = partOf(kind.source, (rows) => rows.find((row) => kind.idOf(row) === id));
  // Compares identity, so a copy of the farmer kind would get neither the tabs nor the larger
  // size.
  const isFarmer = Object.is(kind, farmerKind);
  void openDialog((close) => (
    <RecordDrawer
      id="cfRecordDrawer"
      size={isFarmer ? 'large' : 'medium'}
      source={source}
      kind={kind.noun()}
      missing={lang('Not found.', 'Haikupatikana.')}
      describe={(record) => ({
        name: kind.title(record),
        description: kind.subtitle(record),
        badge: toned(kind.badge(record)),
        // Each leads to a form or to another section.
        actions: present(kind.actions(record)).map((action) => ({
          ...action,
          run() {
            // The drawer goes first so that it does not cover the form or section the action leads
            // to. The action's own result is returned, so a caller can still wait for it.
            close();
            return action.run();
          },
        })),
        tabs: [
          { id: 'details', label: lang('Details', 'Maelezo'), content: <Facts facts={factsOf(kind, record)} /> },
          ...(isFarmer ? farmerTabs(record) : []),
        ],
      })}
    />
  ));
}
