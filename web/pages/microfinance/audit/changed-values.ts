/*
 * Turns the values logged with an audit entry into rows of label, before and after that a reader
 * can understand. changesOf reads both sets, drops ids that would mean nothing, and passes each
 * remaining value through shownValue. That tries dates first, then names behind ids, then the
 * words of known vocabularies, and at last money or plain JSON. Names of products, groups and
 * branches come from lists loaded elsewhere, so an id is shown as it is while its list is absent.
 */
import type { AuditEntry } from '#contract/microfinance/office/office-records.ts';
import { formatMoney } from '#core/money.ts';
import { branches } from '#core/session/locations.ts';
import { formatCalendarDate, formatDateTime } from '#core/time/dates.ts';
import {
  employmentStatuses,
  genders,
  maritalStatuses,
  propertyKinds,
  relationships,
  riskGrades,
} from '#features/microfinance/client-terms.ts';
import { complaintCategories, savingsKinds } from '#features/microfinance/office-terms.ts';
import {
  approvalLevels,
  durationUnits,
  frequencies,
  interestMethods,
  paymentMethods,
  purposes,
  statusLook,
} from '#features/microfinance/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { actionTypes, priorities } from '../collections/case-words.ts';
import { documentKinds } from '../documents/document-words.ts';
import { fieldLabel } from '../field-labels.ts';
import { meetingDays } from '../groups/group-terms.ts';
import { groups, products } from '../lending-data.ts';
import { clientName, staffName } from '../names.ts';
import { valuesIn } from './record-kinds.ts';

/**
 * Matches a whole UTC time ending in Z. One with an offset such as +03:00 does not match and is
 * shown as text.
 */
const MOMENT = /^\d{4}-\d\d-\d\dT[\d:.]+Z$/;
/**
 * Anchored at both ends, so that free text which merely starts with a date is not taken for one.
 */
const DAY = /^\d{4}-\d\d-\d\d$/;
/** Any other field that ends so holds a key that names nothing to a reader. */
const TELLING_ID = /(lient|roduct|roup|ranch|User|national|MoneyTransaction)Id$/;

const status = (value: string) => statusLook(value).label;

/**
 * Keyed by the logged field's name, because the same stored word can need another vocabulary in
 * another field. A field without an entry counts as free text.
 */
const WORDS_OF: Partial<Record<string, (value: string) => string>> = {
  status,
  kycStatus: status,
  method: paymentMethods.label,
  disbursementMethod: paymentMethods.label,
  gender: genders.label,
  maritalStatus: maritalStatuses.label,
  employmentStatus: employmentStatuses.label,
  relationship: relationships.label,
  nextOfKinRelationship: relationships.label,
  installmentFrequency: frequencies.label,
  meetingFrequency: frequencies.label,
  meetingDay: meetingDays.label,
  purpose: purposes.label,
  purposeCategory: purposes.label,
  requestedDurationUnit: durationUnits.label,
  interestMethod: interestMethods.label,
  requiredApprovalLevel: approvalLevels.label,
  riskRating: riskGrades.label,
  riskGrade: riskGrades.label,
  priority: priorities.label,
  actionType: actionTypes.label,
  category: complaintCategories.label,
  accountType: savingsKinds.label,
  documentType: documentKinds.label,
  type: propertyKinds.label,
};

/** A stored word as a reader knows it: `written_off` is "Written off". Undefined for a field of free text. */
export const wordOf = (field: string, value: string) => WORDS_OF[field]?.(value);

/**
 * The first letter of "client" is left out so that both clientId and a longer name ending in
 * ClientId match. Undefined means the field holds no known id, and shownValue then looks for a
 * word.
 */
function nameBehind(field: string, id: string): string | undefined {
  if (field.endsWith('lientId')) return clientName({ clientId: id });
  if (field === 'productId') return products.data?.find(({ productId }) => productId === id)?.name ?? id;
  if (field === 'groupId') return groups.data?.find(({ groupId }) => groupId === id)?.groupName ?? id;
  if (field === 'branchId') return branches.data?.find(({ branchId }) => branchId === id)?.name ?? id;
  return field.endsWith('UserId') || field === 'approvedBy' ? staffName(id) : undefined;
}

function shownValue(field: string, value: unknown): string {
  // Only null, undefined and the empty string become a dash; 0 and false are real values and are
  // shown.
  if (value == null || value === '') return '—';
  if (typeof value === 'boolean') return value ? WORDS.yes() : WORDS.no();
  if (typeof value === 'string' && MOMENT.test(value)) return formatDateTime(value);
  if (typeof value === 'string' && DAY.test(value)) return formatCalendarDate(value);
  if (typeof value === 'string')
    return nameBehind(field, value) ?? (wordOf(field, value) ?? value).replaceAll('_', ' ');
  // A number carries no unit, so the field's name decides: requestedAmount is shown as money,
  // daysInArrears as bare digits. Objects and lists end up as JSON too.
  return typeof value === 'number' && /amount|value|income|expenses|fee|limit/i.test(field)
    ? formatMoney(value)
    : JSON.stringify(value);
}

export function changesOf({ previousValues, newValues }: AuditEntry) {
  const [before, after] = [valuesIn(previousValues), valuesIn(newValues)];
  // Joins the field names of both sides, so a field logged on one side only still gets a row, with
  // a dash on the other. The values merged here are not used.
  const fields = Object.keys({ ...after, ...before });
  // Of the fields ending in Id, productId and nationalId stay, while guarantorId is dropped.
  return fields
    .filter((field) => !field.endsWith('Id') || TELLING_ID.test(field))
    .map((field) => ({
      label: fieldLabel(field),
      before: shownValue(field, before[field]),
      after: shownValue(field, after[field]),
    }));
}
