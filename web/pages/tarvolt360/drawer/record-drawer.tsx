/*
 * Opens the drawer for one fleet record and decides what it shows. openDrawer first loads the form
 * and the folder's own drawer spec for the type, then gives RecordDrawer a source that finds the
 * record by id and a callback that describes it. That description merges the spec's facts with the
 * form's fields, or falls back to the record's plain fields, and the resulting list feeds both the
 * summary tab and the printed page. Tab contents come from record-tabs, status changes and
 * accounting actions from record-actions.
 */
import { Pencil } from 'lucide-preact';
import {
  type FleetRecord,
  formKindOf,
  hasFinalStatus,
  RECORD_TYPES,
  recordId,
  type RecordType,
  STATUS_FLOW,
  textIn,
} from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { type Fact, Facts } from '#ui/display/facts.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer, type RecordLook } from '#ui/overlay/record-drawer.tsx';
import { present } from '#ui/present.ts';
import { Row } from '#ui/screen/layout.tsx';
import type { FormField, Forms } from '../forms/form-spec.ts';
import { loadForm } from '../forms/form-table.ts';
import { humanDisplay, label, recordTitle, statusLook } from '../register/display.ts';
import { openForm } from '../register/openers.ts';
import { printPage } from '../register/print-page.tsx';
import { findRecord, fromRecords, mayKeep } from '../register/records.ts';
import type { Drawers, DrawerSpec } from './drawer-spec.ts';
import { accountingActions, transitionRecord } from './record-actions.tsx';
import { ActivityFlow, DocumentPanel, LinkedRefs, PrintPack } from './record-tabs.tsx';

/**
 * Without the eager option Vite gives a map from path to loader function, so a folder's drawers
 * are fetched only when openDrawer calls its entry. The keys are relative paths such as
 * '../fleet/drawers.tsx', and the lookup must build exactly the same string.
 */
const folders = import.meta.glob<{ drawers: Drawers }>('../*/drawers.tsx');

/**
 * Matching is case-sensitive. Id, Ref and Refs count only at the end of a name, so 'tripId' and
 * 'photoRefs' are hidden; status counts only as the whole name, so 'paymentStatus' would still
 * show. The other words hide a name wherever they occur in it.
 */
const HIDDEN_FIELD = /(Id|Refs?)$|createdAt|updatedAt|sourceMarker|Token|^status$/;
const MOST_PLAIN_FIELDS = 14;
const LONG_TEXT = 60;

/** For a type without a form: its own plain fields. */
function plainFacts(record: object): Fact[] {
  // Only a value with a time part is formatted as a moment. A bare calendar date has no T after
  // the day, so it goes through humanDisplay like other text.
  const shown = (name: string) =>
    /^\d{4}-\d\d-\d\dT/.test(textIn(record, name))
      ? formatDateTime(textIn(record, name))
      : humanDisplay(textIn(record, name), '');
  // The cap counts what is left after the filter, in the record's own key order, so hidden and
  // empty fields do not use up the fourteen places.
  return Object.keys(record)
    .filter((name) => !HIDDEN_FIELD.test(name) && textIn(record, name))
    .slice(0, MOST_PLAIN_FIELDS)
    .map((name) => ({ label: label(name), value: shown(name) }));
}

/**
 * Gives the drawer the same captions as the form. A field without a caption, a show function or a
 * value returns an empty array, which flatMap removes.
 */
function formFacts(fields: FormField[], record: object): Fact[] {
  return fields.flatMap(({ name, label: caption, show }) => {
    // Status is skipped because describe already shows it as the badge.
    const value = name !== 'status' && show?.(record);
    // A value of 60 characters stays narrow; one of 61 is marked wide.
    return caption && value ? { label: caption, value, wide: value.length > LONG_TEXT } : [];
  });
}

function printRecord(title: string, facts: Fact[]): void {
  const lines = facts.map((fact) => (
    <>
      <dt>{fact.label}</dt>
      <dd>{fact.value}</dd>
    </>
  ));
  void printPage(title, <dl>{lines}</dl>);
}

function StatusControl({ type, record }: { type: RecordType; record: FleetRecord }) {
  const statuses = STATUS_FLOW[type];
  // No menu appears for a type without a flow, for a final status, where mayKeep refuses, or when
  // the flow holds nothing but the current status.
  if (!statuses?.some((status) => status !== record.status) || hasFinalStatus(type, record) || !mayKeep(type))
    return null;
  // The current status stays in the list as the checked entry, so transitionRecord can also be
  // called with the status the record already has.
  const moves = statuses.map((status) => ({
    label: label(status),
    checked: status === record.status,
    run: () => transitionRecord(type, record, status),
  }));
  return (
    <Row>
      <Menu size="small" variant="secondary" label={lang('Change status', 'Badilisha hali')} actions={moves} />
    </Row>
  );
}

/**
 * Runs the form's function on a record to get its fields. The result is undefined for a type
 * without a form and for a spec without a 'fields' key. A spec without isFinal counts as editable.
 * openDrawer calls this with an empty object, so form functions must cope with a record that has
 * nothing in it.
 */
function fieldsOf(form: Forms[keyof Forms], record: object) {
  const spec = form?.(record);
  return spec && 'fields' in spec ? { fields: present(spec.fields), isEditable: !spec.isFinal?.(record) } : undefined;
}

function describe(
  type: RecordType,
  record: FleetRecord,
  form: Forms[keyof Forms],
  own: DrawerSpec<FleetRecord> | undefined,
): RecordLook {
  // These defaults replace undefined only. A spec that returns an empty name keeps it, and
  // recordTitle does not step in.
  const {
    name = recordTitle(type, record),
    figures = [],
    internalFigures = [],
    facts = [],
    extra,
    actions = [],
  } = own?.describe(record) ?? {};
  const { fields, isEditable } = fieldsOf(form, record) ?? {};
  const kind = formKindOf(type);
  const of = { recordType: type, recordId: recordId(record, type) };
  const key = present(figures);
  const filled = present(facts).filter(({ value }) => value !== undefined && value !== '');
  // An empty array is truthy, so a form with no fields to show still prevents the fallback to
  // plainFacts, and so does a single filled fact from the spec.
  const rest = fields || filled.length > 0 ? formFacts(fields ?? [], record) : plainFacts(record);
  // The spec wins over the form: a form fact is dropped when a figure or a spec fact has the same
  // label. The comparison is on the translated caption, so both sides must word it alike.
  const info = [...filled, ...rest.filter((fact) => ![...key, ...filled].some((shown) => shown.label === fact.label))];
  // Needed for the printed page only, since the screen has the badge. The internalFigures are the
  // reverse case: they appear in the summary and are not handed to the printer.
  const status = record.status ? [{ label: WORDS.status(), value: label(record.status) }] : [];

  // Many a log entry or permit has no name of its own: it is then called by what it says first.
  const first = name === label(type) && info[0]?.value;

  // Only a text may replace the name. The sort is stable, so it moves danger actions to the end
  // and leaves the rest in order; false entries count as 0.
  return {
    name: typeof first === 'string' ? first : name,
    description: label(type),
    badge: record.status ? statusLook(record.status) : undefined,
    actions: [
      ...actions,
      kind && isEditable && mayKeep(type) && { label: WORDS.edit(), icon: Pencil, run: () => openForm(kind, record) },
      ...accountingActions(type, record),
    ].sort((first, second) => Number(Boolean(first && first.danger)) - Number(Boolean(second && second.danger))),
    summary: (
      <>
        {key.length > 0 && <Facts facts={[...key, ...internalFigures]} />}
        <StatusControl type={type} record={record} />
      </>
    ),
    tabs: [
      {
        id: 'summary',
        label: lang('Summary', 'Muhtasari'),
        content: (
          <>
            <h3>{lang('General info', 'Taarifa za jumla')}</h3>
            {info.length > 0 ? (
              <Facts facts={info} />
            ) : (
              <p class="muted">{lang('No summary fields.', 'Hakuna taarifa za muhtasari.')}</p>
            )}
            {extra}
            <h3>{lang('Related modules', 'Moduli zinazohusiana')}</h3>
            <LinkedRefs of={of} />
          </>
        ),
      },
      { id: 'activity', label: lang('Activity', 'Shughuli'), content: <ActivityFlow of={of} /> },
      { id: 'documents', label: lang('Documents', 'Hati'), content: <DocumentPanel record={record} /> },
      {
        id: 'accounting',
        label: label('accounting'),
        content: (
          <>
            <h3>{lang('Accounting, payments and receipts', 'Uhasibu, malipo na risiti')}</h3>
            <LinkedRefs of={of} modules={['accounting', 'payments', 'tra_vfd', 'pos']} />
          </>
        ),
      },
      {
        id: 'tasks',
        label: lang('Tasks', 'Kazi'),
        content: (
          <>
            <h3>{lang('Tasks, filing and messages', 'Kazi, nyaraka na ujumbe')}</h3>
            <LinkedRefs of={of} modules={['teamwork', 'filing_pro', 'crm', 'messaging', 'social_media']} />
          </>
        ),
      },
      {
        id: 'print',
        label: lang('Print pack', 'Chapisha'),
        content: (
          <PrintPack
            type={type}
            print={(caption) => printRecord(`${caption} - ${name}`, [...status, ...key, ...info])}
          />
        ),
      },
    ],
  };
}

export async function openDrawer(type: RecordType, id: string): Promise<void> {
  // A purchase and an issue share a type, and neither form tells both.
  const kind = type === 'fuel_tank_txn' ? undefined : formKindOf(type);
  // Both loads run side by side. A type without a form kind, or a folder without drawers, puts
  // undefined in its place, so the result is still a pair and only a falsy answer from forDialog
  // stops the opening.
  const code = await forDialog(
    Promise.all([kind && loadForm(kind), folders[`../${RECORD_TYPES[type].mode}/drawers.tsx`]?.()]),
  );
  if (!code) return;
  const [form, folder] = code;
  const own: DrawerSpec<FleetRecord> | undefined = folder?.drawers[type];
  // The form runs on an empty record just to learn which other record types its fields look up.
  const lookedUp = fieldsOf(form, {})?.fields.flatMap(({ needs }) => needs ?? []) ?? [];
  // The describe functions read other types synchronously, so those types have to be named here.
  // The same type may come from both the form and the spec; the list is not deduplicated at this
  // point.
  const source = fromRecords([type, ...lookedUp, ...(own?.needs ?? [])], () => findRecord(type, id));
  await openDialog(() => (
    <RecordDrawer<FleetRecord>
      source={source}
      kind={label(type)}
      missing={lang('This record is no longer here.', 'Rekodi hii haipo tena.')}
      describe={(record) => describe(type, record, form, own)}
    />
  ));
}
