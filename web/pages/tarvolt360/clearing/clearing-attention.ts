/*
 * Collects the clearing matters that need someone to act, as lines that each carry a record type,
 * an id and a sentence. Three sources feed it: containers near or past their free days, shipments
 * past their arrival date, and papers that are awaited or expiring. Everything is computed from
 * the loaded records at the time of the call, and the groups are joined in that fixed order
 * without sorting across them.
 */
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { daysUntil, label } from '../register/display.ts';
import type { RecordLine } from '../register/panels.tsx';
import { rowsOf } from '../register/records.ts';
import { containersOnTheClock, isOfStandingJob, jobNumber } from './clearing-data.ts';
import { shipmentTrackingRows } from './jobs/job-rules.ts';

const WARNING_DAYS = 30;

const bracketed = (text: string | undefined) => (text ? ` (${text})` : '');

function demurrageItems(): RecordLine[] {
  // Containers without a known start are dropped, as their days cannot be counted. The cap of 8
  // comes after the filter, so containers in good order do not use up places. Zero days overdue
  // takes the second wording, which counts down to the charge.
  return containersOnTheClock()
    .filter(({ status, hasStart }) => status !== 'ok' && hasStart)
    .slice(0, 8)
    .map(({ packageId, ref, overdue, amount, toFree, clientName }) => ({
      type: 'clearing_package',
      id: packageId,
      text: overdue
        ? lang(
            `Demurrage running — ${ref} (${overdue}d over · ${formatMoney(amount)})`,
            `Tozo ya kuchelewa — ${ref} (siku ${overdue} zaidi · ${formatMoney(amount)})`,
          )
        : lang(
            `Demurrage in ${toFree}d — ${ref} (${clientName})`,
            `Tozo inaanza baada ya siku ${toFree} — ${ref} (${clientName})`,
          ),
    }));
}

function shipmentEtaExceptions(): RecordLine[] {
  // Days to arrival are negative once the date has passed, so the sign is turned for the text: -4
  // reads as 4d overdue.
  return shipmentTrackingRows(rowsOf('clearing_job'))
    .filter(({ exception }) => exception)
    .slice(0, 6)
    .map(({ job, etaDays = 0 }) => ({
      type: 'clearing_job',
      id: job.clearingJobId,
      text: `${lang(`ETA overdue ${-etaDays}d`, `Imechelewa kufika siku ${-etaDays}`)} — ${job.jobNumber} (${job.clientName ?? '-'})`,
    }));
}

/** Empty while the day is further off than the warning. */
function expiryWords(expiresAt: string | undefined, warningDays: number, words: (days: number) => string): string {
  // With a warning of 30 days, 31 gives nothing, 30 and 0 give the words with the count, and -1
  // gives EXPIRED. The expiry day itself still counts as valid. No date gives an empty text, which
  // callers take as nothing to report.
  const days = daysUntil(expiresAt);
  if (days === undefined || days > warningDays) return '';
  return days < 0 ? lang('EXPIRED', 'MUDA UMEISHA') : words(days);
}

function complianceRenewalItems(): RecordLine[] {
  const left = (days: number) => lang(`${days}d left`, `bado siku ${days}`);
  // A credential can set its own warning period; none, or 0, falls back to 30 days.
  const credentials = rowsOf('broker_credential').flatMap((credential): RecordLine[] => {
    const due = expiryWords(credential.expiresAt, credential.reminderDays || WARNING_DAYS, (days) =>
      lang(`${days}d to renew`, `Siku ${days} kuhuisha`),
    );
    return due
      ? [
          {
            type: 'broker_credential',
            id: credential.brokerCredentialId,
            text: `${due} — ${label(credential.credentialType)}${bracketed(credential.referenceNumber)}`,
          },
        ]
      : [];
  });
  const permits = rowsOf('cargo_permit')
    .filter(isOfStandingJob)
    .flatMap(({ cargoPermitId, status, authority = '', permitType = '', ...permit }): RecordLine[] => {
      // A permit not yet granted is listed whatever its expiry date, and names its job so that it
      // can be chased. Any other status is judged by the date alone.
      const isAwaited = status === 'required' || status === 'applied';
      const awaited = status === 'applied' ? lang('Applied', 'kimeombwa') : lang('Required', 'kinahitajika');
      const due = isAwaited ? awaited : expiryWords(permit.expiresAt, WARNING_DAYS, left);
      const job = isAwaited ? bracketed(jobNumber(permit.clearingJobId)) : '';
      return due
        ? [
            {
              type: 'cargo_permit',
              id: cargoPermitId,
              text: `${lang('Permit', 'Kibali')} ${due} — ${authority} ${permitType}${job}`,
            },
          ]
        : [];
    });
  const bonds = rowsOf('customs_bond').flatMap((bond): RecordLine[] => {
    // A bond that is not active gives false here and is skipped even if its date has passed.
    const due = bond.status === 'active' && expiryWords(bond.expiresAt, WARNING_DAYS, left);
    return due
      ? [
          {
            type: 'customs_bond',
            id: bond.customsBondId,
            text: `${lang('Bond', 'Dhamana')} ${due} — ${bond.bondNumber}`,
          },
        ]
      : [];
  });
  return [...credentials, ...permits, ...bonds];
}

export const clearingAttention = () => [...demurrageItems(), ...shipmentEtaExceptions(), ...complianceRenewalItems()];
