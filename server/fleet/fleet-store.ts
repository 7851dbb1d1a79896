import { inBoth } from '#contract/both-languages.ts';
import type { MILEAGE_NOTED_IN } from '#contract/fleet/fleet-rules.ts';
import {
  ALL_RECORD_TYPES,
  type IdField,
  type Mode,
  MODE_API,
  modeForRecord,
  RECORD_TYPES,
  type RecordOf,
  type RecordType,
} from '#contract/fleet/record-types.ts';
import type { Activity, ModeSettings, ModuleLink, RecordRef, Reminder } from '#contract/fleet/register-requests.ts';
import { replaced } from '#contract/record-names.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { type Collection, defineCollection } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

const module = 'tarvolt360';

/** Shared by every branch: a vehicle or a driver moves between them. */
const COMPANY_WIDE = new Set<RecordType>([
  'vehicle',
  'driver',
  'location',
  'role_assignment',
  'vehicle_position',
  'installment_plan',
  'clearing_rate_card',
  'rental_rate_plan',
]);

const collections = new Map(
  ALL_RECORD_TYPES.map((type) => [
    type,
    defineCollection<Record<string, string>, string>({
      name: `tarvolt-${replaced(type, '_', '-')}`,
      module,
      noun: replaced(type, '_', ' '),
      idField: RECORD_TYPES[type].id,
      byBranch: !COMPANY_WIDE.has(type),
      indexes: ['vehicleId'],
    }),
  ]),
);

/** Reads freely. Write through `createRecord` and `changeRecord`, unless no rule and no activity should follow. */
export function recordsOf<Type extends RecordType>(type: Type): Collection<RecordOf<Type>, IdField<Type>>;
export function recordsOf(type: RecordType): unknown {
  return collections.get(type);
}

/** What a vehicle went through is looked for in records of many types. */
type OfVehicle = { vehicleId: string; status: string } & Record<(typeof MILEAGE_NOTED_IN)[number][1], number>;

export function vehicleRecordsOf(type: RecordType): Collection<OfVehicle, never>;
export function vehicleRecordsOf(type: RecordType): unknown {
  return collections.get(type);
}

export const activities = defineCollection<Activity & RecordRef & { activityId: string }, 'activityId'>({
  name: 'tarvolt-activity',
  module,
  noun: 'activity',
  idField: 'activityId',
  indexes: ['recordId'],
});

export function logActivity(
  context: TenantContext,
  { recordType, recordId }: RecordRef,
  eventName: string,
  summary: string,
): void {
  activities.insert(context, { recordType, recordId, eventName, summary });
}

/** What a record last told Accounting of its cost. */
export interface BookedCost {
  amount: number;
  description: string;
  accountCode: string;
  day?: string | undefined;
  paidTo: string;
}

/** What an invoice was last told by the records that it charges. */
export interface Billed {
  /** The price of each line, by the record or clearing charge that it charges. */
  prices: Record<string, number>;
  /** The clearing charges that it stands for, with those within a sum that was agreed for the whole job. */
  chargeIds: string[];
  totalAmount: number;
}

type StoredLink = ModuleLink & { linkId: string; cost?: BookedCost; billed?: Billed };

export const moduleLinks = defineCollection<StoredLink, 'linkId'>({
  name: 'tarvolt-links',
  module,
  noun: 'link',
  idField: 'linkId',
  indexes: ['recordId'],
});

export function linkRecord(context: TenantContext, link: Omit<StoredLink, 'mode' | 'linkId'>) {
  const { recordType, recordId, targetModule, targetId } = link;
  const known = moduleLinks.findBy(context, { recordType, recordId, targetModule, targetId });
  if (known) return moduleLinks.update(context, known.linkId, link);
  logActivity(
    context,
    link,
    'linked',
    inBoth([
      `Linked to ${link.targetType.replaceAll('_', ' ')} in ${targetModule.replaceAll('_', ' ')}`,
      'Imeunganishwa na rekodi ya moduli nyingine',
    ]),
  );
  return moduleLinks.insert(context, { ...link, mode: modeForRecord(recordType) });
}

/** One that names a customer carries the branch of their booking or agreement. */
export const reminders = defineCollection<Reminder & { reminderId: string; branchId?: string }, 'reminderId'>({
  name: 'tarvolt-reminders',
  module,
  noun: 'reminder',
  idField: 'reminderId',
});

export const modeSettings = defineCompanyValue<Partial<Record<string, ModeSettings>>>(
  'tarvolt-settings',
  {},
  { module },
);

export function settingValue(context: TenantContext, mode: Mode, key: string, fallback: number): number;
export function settingValue(context: TenantContext, mode: Mode, key: string, fallback: boolean): boolean;
export function settingValue(context: TenantContext, mode: Mode, key: string, fallback: string): string;
export function settingValue(context: TenantContext, mode: Mode, key: string, fallback: unknown): unknown {
  const stored = modeSettings.read(context)[MODE_API[mode]]?.[key];
  return typeof stored === typeof fallback ? stored : fallback;
}
