import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { fieldsOf } from '#contract/fields.ts';
import { isBilled } from '#contract/fleet/clearing/charge-rules.ts';
import { RECORD_INPUTS } from '#contract/fleet/record-inputs.ts';
import {
  billableAmount,
  type FieldsOf,
  type FleetRecord,
  hasFinalStatus,
  RECORD_TYPES,
  recordId,
  type RecordOf,
  type RecordType,
  STATUS_FLOW,
  textIn,
} from '#contract/fleet/record-types.ts';
import type { SentRecord } from '#contract/fleet/register-requests.ts';
import { fleetRowsFor, requireOwnFields } from '#server/manufacturing/crushing/open-books.ts';
import { auditChange, recordAudit } from '#server/platform/audit.ts';
import { listInView } from '#server/platform/company/branch-scope.ts';
import type { MemberContext, TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { type Route, route } from '#server/platform/route.ts';
import type { UnfitFields } from '#server/platform/serve.ts';
import { statusInSwahili } from '#server/platform/status-words.ts';
import { refuseAsMissing, type Changes, type Stored } from '#server/platform/store/collection.ts';
import { nextNumber } from '#server/platform/store/counters.ts';
import { newId } from '#server/platform/store/ids.ts';
import { validate } from '#server/platform/validate.ts';
import { getRecord, reachOf, requireRight, SHARED_WITH_PLANTS } from './fleet-access.ts';
import { logActivity, recordsOf } from './fleet-store.ts';
import { dropInvoice, followCustomer, followPrice } from './record-invoices.ts';
import { followMileage } from './vehicle-mileage.ts';

type FormSchema = v.GenericSchema & { entries: v.ObjectEntries };

interface Rules<Row> {
  /** Routes that are not served, or are written by hand. A type without a form has only the list. */
  omit?: readonly ('create' | 'update')[];
  /** The first status, unless the form sends one. */
  status?: string;
  /** The field that is numbered when left empty, and its prefix. */
  number?: readonly [field: keyof Row & string, prefix: string];
  /** Statuses that may be set besides those offered by hand. */
  moreStatuses?: readonly string[];
  /** Before every write, a change of status too: refuses, or answers what follows from the fields. */
  prepare?(context: TenantContext, next: Row, before: Stored<Row> | undefined): Changes<Row> | void;
  /** After every write: what it does to other records and to the books. */
  saved?(context: TenantContext, record: Stored<Row>, before: Stored<Row> | undefined): void;
  /** What a list answers in place of the stored rows. */
  listed?(context: TenantContext, rows: Stored<Row>[]): object[];
}

const OF_NO_OFFICE = new Set<RecordType>(['location', 'role_assignment', 'driver']);

const rulesByType = new Map<RecordType, Rules<FleetRecord>>();
const rulesOf = (type: RecordType) => rulesByType.get(type) ?? {};
const isDropped = ({ status }: FleetRecord) => status === 'cancelled' || status === 'waived';
const owedFor = (type: RecordType, record: FleetRecord) =>
  isDropped(record) || (type === 'clearing_charge' && !isBilled(record)) ? 0 : billableAmount(record);
const spoken = (key: string) => key.replaceAll('_', ' ').replace('txn', 'transaction');

/** The fields by which a form names another record. */
const REFERENCES: readonly RecordType[] = [
  'vehicle',
  'trip',
  'work_order',
  'fuel_tank',
  'location',
  'clearing_job',
  'customs_declaration',
  'rental_booking',
  'sales_vehicle',
  'sales_agreement',
];

/** A new record's fields. The rules fill in its number and its first status. */
export type NewRecord<Type extends RecordType> = Partial<FieldsOf<Type>> & FleetRecord;

function freeNumber(context: TenantContext, type: RecordType, [field, prefix]: readonly [string, string]): string {
  const number = nextNumber(context, prefix);
  const isTaken = recordsOf(type).count(context, { [field]: number }) > 0;
  return isTaken ? freeNumber(context, type, [field, prefix]) : number;
}

export function createRecord<Type extends RecordType>(
  context: TenantContext,
  type: Type,
  fields: NewRecord<Type>,
): Stored<RecordOf<Type>>;
export function createRecord(context: TenantContext, type: RecordType, fields: FleetRecord): FleetRecord {
  const rules = rulesOf(type);
  const { number } = rules;
  const id = newId(type.replaceAll('_', '-'));
  const draft = {
    ...fields,
    [RECORD_TYPES[type].id]: id,
    status: fields.status ?? rules.status,
    ...(number && !textIn(fields, number[0]) && { [number[0]]: freeNumber(context, type, number) }),
  };
  const record = recordsOf(type).insert(context, { ...draft, ...rules.prepare?.(context, draft, undefined) });
  logActivity(
    context,
    { recordType: type, recordId: id },
    'created',
    inBoth([`Recorded the ${spoken(type)}`, 'Rekodi imeongezwa']),
  );
  rules.saved?.(context, record, undefined);
  return recordsOf(type).get(context, id);
}

export function changeRecord<Type extends RecordType>(
  context: TenantContext,
  type: Type,
  id: string,
  changes: Changes<RecordOf<Type>>,
): Stored<RecordOf<Type>>;
export function changeRecord(context: TenantContext, type: RecordType, id: string, changes: FleetRecord): FleetRecord {
  const rules = rulesOf(type);
  const before = recordsOf(type).get(context, id);
  const next = { ...before, ...changes };
  const record = recordsOf(type).update(context, id, { ...next, ...rules.prepare?.(context, next, before) });
  const ref = { recordType: type, recordId: id };
  if (record.status === before.status)
    logActivity(context, ref, 'updated', inBoth(['Details changed', 'Maelezo yamebadilishwa']));
  else
    logActivity(
      context,
      ref,
      'status_changed',
      inBoth([
        `Status changed to ${spoken(record.status ?? '')}`,
        `Hali imebadilika kuwa ${statusInSwahili(record.status ?? '')}`,
      ]),
    );
  rules.saved?.(context, record, before);
  followMileage(context, type, before, record);
  followCustomer(context, ref, before, record);
  if (isDropped(record) && !isDropped(before)) dropInvoice(context, ref);
  else if (!isDropped(record)) followPrice(context, ref, { from: owedFor(type, before), to: owedFor(type, record) });
  return recordsOf(type).get(context, id);
}

function requireOpenMove(type: RecordType, { status: from }: FleetRecord, to: string | undefined): void {
  if (from !== undefined && from !== to && hasFinalStatus(type, { status: from })) {
    refuse(409, 'invalid_status', [
      `The ${spoken(type)} is ${spoken(from)}, and that can no longer change.`,
      `Hali ni "${statusInSwahili(from)}", na haibadiliki tena.`,
    ]);
  }
}

/** Notes in the company's trail what a member did, not what the rules made of it. */
function audited(context: MemberContext, type: RecordType, action: string, record: FleetRecord): FleetRecord {
  const summary = textIn(record, rulesOf(type).number?.[0] ?? 'plateNumber') || undefined;
  if (!summary) return auditChange(context, recordsOf(type), action, record);
  recordAudit(context, { entityType: type, entityId: recordId(record, type), action, summary });
  return record;
}

/** A change of status that a member asks for. */
export function moveRecord(context: MemberContext, type: RecordType, id: string, status: string): FleetRecord {
  requireRight(context, type, 'write');
  const record = getRecord(context, type, id, 'write');
  if (![...(STATUS_FLOW[type] ?? []), ...(rulesOf(type).moreStatuses ?? [])].includes(status)) {
    refuse(400, 'invalid_status', [
      `This status cannot be given to the ${spoken(type)}.`,
      'Hali hii haiwezi kuwekwa hapa.',
    ]);
  }
  requireOpenMove(type, record, status);
  return record.status === status
    ? record
    : audited(context, type, 'updated', changeRecord(context, type, id, { status }));
}

/** Validates what a form sent, less its empty texts and nulls, and that the records it names exist. */
export function readInput<Output>(
  context: MemberContext,
  schema: v.GenericSchema<unknown, Output>,
  body: unknown,
  stored: object = {},
): Output {
  const sent = validate(v.record(v.string(), v.unknown()), body);
  const filled = Object.entries({ ...stored, ...sent }).filter(([, value]) => value !== null && value !== '');
  const input = validate(schema, Object.fromEntries(filled));
  for (const type of REFERENCES) {
    const id = recordId(fieldsOf(input), type);
    if (id && id !== recordId(stored, type)) getRecord(context, type, id);
  }
  return input;
}

/** The office that a new record belongs to: the one chosen on the page. */
function placeOf(
  context: MemberContext & { query: { locationId?: string | undefined } },
  type: RecordType,
): Pick<FleetRecord, 'locationId'> {
  if (!context.query.locationId) return {};
  const place = getRecord(context, 'location', context.query.locationId);
  return reachOf(context)(type, 'write')(place) ? { locationId: place.locationId } : refuseAsMissing('location');
}

/** Newest first, as the member may see them. A record of no office shows in every office. */
export function listRecords<Type extends RecordType>(
  context: MemberContext,
  type: Type,
  locationId?: string,
): Stored<RecordOf<Type>>[] {
  const isInReach = reachOf(context)(type);
  const isHere = (record: FleetRecord) => !locationId || !record.locationId || record.locationId === locationId;
  return listInView(context, recordsOf(type), {}, { descending: true }).filter(
    (record) => isInReach(record) && isHere(record),
  );
}

function updateFromForm(context: MemberContext, type: RecordType, schema: FormSchema, body: unknown) {
  const before = getRecord(context, type, recordId(fieldsOf(body), type), 'write');
  const { number } = rulesOf(type);
  const emptied = Object.keys(schema.entries).filter((field) => field !== 'status' && field !== number?.[0]);
  const changes: FleetRecord = {
    ...Object.fromEntries(emptied.map((field) => [field, undefined])),
    ...fieldsOf(readInput(context, schema, body, before)),
  };
  requireOpenMove(type, before, changes.status ?? before.status);
  return changeRecord(context, type, recordId(before, type), changes);
}

/** Those that the form's entry sends as another type than the schema admits. Which are required is the schema's affair. */
type Misfits<Type extends RecordType> = Type extends keyof typeof RECORD_INPUTS
  ? UnfitFields<SentRecord<Type>, Partial<v.InferInput<(typeof RECORD_INPUTS)[Type]>>>
  : never;

type Checked<Misfit> = [Misfit] extends [never] ? Route[] : { misfits: Misfit };

const inputs: Partial<Record<RecordType, FormSchema>> = RECORD_INPUTS;

/** Gives a type its rules, and answers its routes, held to the tables of `contract/`: the list, a create and `/update`. */
export function defineRegister<Type extends RecordType>(
  type: Type,
  rules: Rules<RecordOf<Type>>,
): Checked<Misfits<Type>>;
export function defineRegister(type: RecordType, rules: Rules<FleetRecord>): object {
  rulesByType.set(type, rules);
  const { path, list } = RECORD_TYPES[type];
  const { omit = [] } = rules;
  const input = inputs[type];
  const access = SHARED_WITH_PLANTS.has(type) ? { modules: ['tarvolt360', 'manufacturing'] as const } : {};
  // A plant adds to the shared registers, and corrects its vehicles alone.
  const changing = type === 'vehicle' ? access : {};

  const routes = [
    route(`GET ${path}`, access, (context) => {
      requireRight(context, type, 'read');
      const rows = listRecords(context, type, OF_NO_OFFICE.has(type) ? undefined : context.query.locationId);
      return { [list]: fleetRowsFor(context, rules.listed?.(context, rows) ?? rows) };
    }),
    input &&
      !omit.includes('create') &&
      route(`POST ${path}`, access, (context) => {
        requireRight(context, type, 'write');
        const fields = fieldsOf(readInput(context, input, context.body));
        requireOwnFields(context, type, fields);
        const record = createRecord(context, type, {
          ...(!OF_NO_OFFICE.has(type) && placeOf(context, type)),
          ...fields,
        });
        return audited(context, type, 'created', record);
      }),
    input &&
      !omit.includes('update') &&
      route(`POST ${path}/update`, changing, (context) => {
        requireRight(context, type, 'write');
        return audited(context, type, 'updated', updateFromForm(context, type, input, context.body));
      }),
  ];
  return routes.filter((one) => !!one);
}
