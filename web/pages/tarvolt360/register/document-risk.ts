/*
 * Finds documents that are missing, pending or at risk in clearing checklists, compliance papers
 * and rental identity checks. Each source yields lines of one shape with a flag for missing, and
 * `documentRisk` joins them in that order and counts them. It reads records that are already
 * loaded, so a caller has to load `DOCUMENT_RISK_NEEDS` first.
 */
import { fieldsOf } from '#contract/fields.ts';
import { currentDocuments, expiryStatus, isAtRisk, isCounted } from '#contract/fleet/fleet-rules.ts';
import { firstTextIn, listIn, textIn } from '#contract/fleet/record-types.ts';
import { lang } from '#core/language.ts';
import { label } from './display.ts';
import type { RecordLine } from './panels.tsx';
import { bookingNumber, findRecord, rowsOf, vehiclePlate } from './records.ts';

/**
 * `vehicle` and `rental_booking` are here for lookups as well: plates name a compliance paper, and
 * the booking decides whether an identity paper still matters.
 */
export const DOCUMENT_RISK_NEEDS = [
  'clearing_job',
  'compliance_document',
  'rental_kyc_document',
  'rental_booking',
  'vehicle',
] as const;

type Risk = RecordLine & { isMissing: boolean };

function checklistRisks(): Risk[] {
  const jobs = rowsOf('clearing_job').filter(isCounted);
  return jobs.flatMap((job) =>
    listIn(job, 'documentChecklist').flatMap((entry): Risk[] => {
      // Entries are read field by field as text. Any status other than `missing` or `pending`
      // yields no line, an absent one included.
      const status = textIn(fieldsOf(entry), 'status');
      if (status !== 'missing' && status !== 'pending') return [];
      // An entry without a label or key is named by its job's number.
      const name = label(firstTextIn(fieldsOf(entry), 'label', 'key')) || textIn(job, 'jobNumber');
      const opening =
        status === 'missing' ? lang('Missing document', 'Hati haipo') : lang('Pending document', 'Hati inasubiriwa');
      return [
        {
          type: 'clearing_job',
          id: job.clearingJobId,
          text: `${opening} - ${name}`,
          detail: textIn(job, 'jobNumber'),
          isMissing: status === 'missing',
        },
      ];
    }),
  );
}

function complianceRisks(): Risk[] {
  // The current documents are picked before the risk test. The other way round, the choice would
  // be made among risky documents only.
  return currentDocuments(rowsOf('compliance_document'))
    .filter(isAtRisk)
    .map((document) => {
      const name =
        document.referenceNumber || vehiclePlate(document.vehicleId) || document.driverName || lang('document', 'hati');
      // The date can overrule the status: a paper marked `valid` counts as missing once its expiry
      // date has passed.
      return {
        type: 'compliance_document',
        id: document.complianceDocumentId,
        text: `${lang('Compliance', 'Uzingatiaji')} ${label(document.status ?? 'pending')} - ${name}`,
        isMissing: /expired|missing/.test(document.status ?? '') || expiryStatus(document.expiresAt) === 'expired',
      };
    });
}

/**
 * A paper without a status is not `verified`, so it is listed and worded as pending. When its
 * booking is not found, an empty record is put to `isCounted` in its place.
 */
function identityRisks(): Risk[] {
  return rowsOf('rental_kyc_document')
    .filter((document) => textIn(document, 'verificationStatus') !== 'verified')
    .filter((document) => isCounted(findRecord('rental_booking', textIn(document, 'bookingId')) ?? {}))
    .map((document) => ({
      type: 'rental_kyc_document',
      id: document.kycDocumentId,
      text: `KYC ${label(textIn(document, 'verificationStatus') || 'pending')} - ${textIn(document, 'customerName') || bookingNumber(textIn(document, 'bookingId'))}`,
      isMissing: false,
    }));
}

export function documentRisk(): { missing: number; pending: number; items: RecordLine[] } {
  const items = [...checklistRisks(), ...complianceRisks(), ...identityRisks()];
  const missing = items.filter(({ isMissing }) => isMissing).length;
  // Pending is simply the rest: five items with two missing give three pending, whatever their
  // exact status.
  return { missing, pending: items.length - missing, items };
}
