import type {
  Activity,
  CaseDocument,
  EthicalWall,
  Hearing,
  StaffAssignment,
} from '#contract/attorneys/case-records.ts';
import type { ConflictCheck, FirmClient, FirmSettings, Party, ServiceType } from '#contract/attorneys/firm.ts';
import type { Matter, MatterPartyLink } from '#contract/attorneys/matter.ts';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { type Noun, replaced } from '#contract/record-names.ts';
import { defineStoredRoles } from '#server/platform/company/module-roles.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';

export const FIRM_AREA = { modules: ['attorneys'] } as const;

/** The firm's records of one kind; `party link` is kept as `attorneys-party-link`. */
export function defineFirmRecords<Row extends object, Id extends keyof Row & string>(
  noun: Noun,
  idField: Id,
  ...indexes: (keyof Row & string)[]
) {
  const name = `attorneys-${replaced(noun, ' ', '-')}` as const;
  return defineCollection<Row, Id>({ name, module: 'attorneys', noun, idField, indexes });
}

/** For a record whose id no page needs. */
export type WithId<Row> = Row & { id: string };

export const firmSettings = defineCompanyValue<FirmSettings>('attorneys-settings', {}, { module: 'attorneys' });

defineStoredRoles(firmRoles, { customRoles: (context) => firmSettings.read(context).customRoles });

/** `customerId` is the customer whom Accounting invoices for this client. */
export const clients = defineFirmRecords<FirmClient & { customerId?: string }, 'clientId'>('client', 'clientId');
export const parties = defineFirmRecords<Party, 'partyId'>('party', 'partyId');
export const serviceTypes = defineFirmRecords<ServiceType, 'serviceTypeId'>('service type', 'serviceTypeId');
export const conflictChecks = defineFirmRecords<ConflictCheck, 'conflictCheckId'>('conflict check', 'conflictCheckId');

/** Read these through `case-access.ts`, which keeps the ethical walls. */
export const matters = defineFirmRecords<Matter & { openedByCheck?: boolean | undefined }, 'matterId'>(
  'matter',
  'matterId',
  'clientId',
);
export const ethicalWalls = defineFirmRecords<WithId<EthicalWall>, 'id'>('ethical wall', 'id', 'userId');
export const partyLinks = defineFirmRecords<WithId<MatterPartyLink>, 'id'>('party link', 'id', 'matterId');
export const assignments = defineFirmRecords<WithId<StaffAssignment>, 'id'>('assignment', 'id', 'matterId');
export const activities = defineFirmRecords<Activity, 'activityId'>('activity', 'activityId', 'matterId');

/** `followUpId` is the proceeding that was made of its next date. */
export const hearings = defineFirmRecords<Hearing & { followUpId?: string }, 'hearingId'>(
  'hearing',
  'hearingId',
  'matterId',
);

/** `storedName` names the bytes of an upload in the file store. */
export const documents = defineFirmRecords<CaseDocument & { storedName?: string }, 'documentId'>(
  'document',
  'documentId',
  'matterId',
);
