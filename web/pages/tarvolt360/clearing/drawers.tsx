/*
 * Describes what the side drawer shows and offers for clearing records. The exported map gives
 * each record type a describe function that turns the record into figures, facts, actions and
 * further content. Most of it is read from the record itself, but a job's drawer also reads its
 * charges and ledger entries, which is why these are named as needs. The actions lead back to the
 * helpers at the top, which call the server and report the outcome, or to forms opened with the
 * record's id already filled in.
 */
import { ArrowRightLeft, Link, Send, Ship } from 'lucide-preact';
import { chargeTotals, headAmount, ledgerBalance } from '#contract/fleet/clearing/charge-rules.ts';
import type { ChargeHead, ClearingJob, ClearingQuotation } from '#contract/fleet/clearing/clearing-records.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import { paidAhead } from '#features/clearing/clearing-terms.ts';
import { copyLink } from '#ui/actions/copy-text.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { amountColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import type { Drawers } from '../drawer/drawer-spec.ts';
import { label, routeText, statusLook } from '../register/display.ts';
import { vatRate } from '../register/earnings.ts';
import { customerLoginLink } from '../register/login-link.ts';
import { newAction, openRecord } from '../register/openers.ts';
import { RecordLines } from '../register/panels.tsx';
import { fleetData, mayKeep, rowsOf, scoped } from '../register/records.ts';
import { withSandboxNote } from '../register/sandbox-note.ts';
import { sharedLink } from '../register/shared-link.ts';
import { TRADE } from '../register/trade-words.ts';

/**
 * The link is requested from the server at the moment of the click and copied only after a good
 * reply. A failed call ends in an error toast and copies nothing.
 */
async function copyTrackerLink({ clearingJobId }: ClearingJob): Promise<void> {
  const result = await fleetData.call('POST /tarvolt360/clearing-jobs/portal-link', { body: { clearingJobId } });
  if (!result.ok) return toast(failureText(result), 'error');
  await copyLink(
    sharedLink(result.data.portalLink.url),
    lang('Tracker link copied.', 'Kiungo cha ufuatiliaji kimenakiliwa.'),
  );
}

/**
 * Asks for confirmation, converts on the server, then opens the job that came of it. The id is
 * carried out of the success callback in a local variable, because the drawer is opened only after
 * runRequest has finished.
 */
async function convertQuotation({ quotationId }: ClearingQuotation): Promise<void> {
  let jobId: string | undefined;
  await runRequest({
    confirm: lang(
      'Convert this quotation into a clearing job and post charge heads?',
      'Geuza nukuu hii kuwa kazi na uweke tozo zake?',
    ),
    request: () =>
      fleetData.call('POST /tarvolt360/clearing-quotations/:quotationId/convert', {
        params: { quotationId },
        body: {},
      }),
    // The reply may come without a clearingJob. The message then falls back to general words, and
    // jobId stays undefined.
    success({ clearingJob }) {
      jobId = clearingJob?.clearingJobId;
      return lang(
        `Quotation converted to ${clearingJob?.jobNumber ?? 'clearing job'}.`,
        `Nukuu imegeuzwa kuwa ${clearingJob?.jobNumber ?? 'kazi'}.`,
      );
    },
  });
  // Without an id there is no job to open: success never ran, or its reply named no job.
  if (jobId) void openRecord('clearing_job', jobId);
}

/**
 * Sends a declaration and reports the reply in one line. Without a tansadNumber both the number
 * and its dot are left out, and an empty assessmentStatus reads as “updated”.
 */
function advanceTancis(declarationId: string) {
  return runRequest({
    request: () =>
      fleetData.call('POST /tarvolt360/customs-declarations/lodge', { query: scoped(), body: { declarationId } }),
    success: (reply) =>
      withSandboxNote(
        `TANCIS: ${reply.tansadNumber ? `${reply.tansadNumber} · ` : ''}${label(reply.assessmentStatus || 'updated')}`,
        reply,
      ),
  });
}

/**
 * Reports two statuses from the reply, the gate first and the package second. Only the gate has
 * “updated” to fall back on.
 */
function syncPortStatus(packageId: string) {
  return runRequest({
    request: () =>
      fleetData.call('POST /tarvolt360/clearing-packages/port-status', { query: scoped(), body: { packageId } }),
    success: (reply) => withSandboxNote(`TPA: ${label(reply.gateStatus || 'updated')} / ${label(reply.status)}`, reply),
  });
}

/**
 * Works from charges and ledger entries that are already loaded, so nothing is awaited here. The
 * charges found for the job are used twice: for the margin and for the list of lines below the
 * actions.
 */
function describeJob(job: ClearingJob) {
  const { clearingJobId } = job;
  // Rows are tied to the job by its id alone, so a ledger entry entered without a job is not
  // counted in this balance.
  const ofJob = (row: { clearingJobId?: string }) => row.clearingJobId === clearingJobId;
  const charges = rowsOf('clearing_charge').filter(ofJob);
  // The sign of the balance chooses its label, and the amount is shown without it. A balance of
  // -50000 appears as 50000 under the paidAhead() label, while 50000 or 0 appears under the usual
  // balance label.
  const balance = ledgerBalance(rowsOf('client_ledger_entry').filter(ofJob));
  // The margin goes under internalFigures, apart from the figures, and has to stay there: it tells
  // what the agency earns on the job.
  return {
    figures: [
      { label: TRADE.client(), value: job.clientName },
      { label: TRADE.agreedTotal(), value: formatMoney(job.chargeAmount) },
      {
        label: balance < 0 ? paidAhead() : WORDS.balance(),
        value: formatMoney(Math.abs(balance)),
        strong: true,
      },
    ],
    internalFigures: [{ label: label('margin'), value: formatMoney(chargeTotals(charges, [job], vatRate()).margin) }],
    facts: [
      {
        label: lang('Legs', 'Hatua za safari'),
        value: job.legs?.map((leg) => routeText(leg.from, leg.to)).join(', '),
        wide: true,
      },
    ],
    actions: [
      mayKeep('clearing_job') && {
        label: lang('Copy tracker link', 'Nakili kiungo cha ufuatiliaji'),
        icon: Link,
        run: () => copyTrackerLink(job),
      },
      newAction('clearingCharge', lang('Add charge', 'Ongeza tozo'), { clearingJobId }),
      newAction('clearingPackage', lang('Add package', 'Ongeza mzigo'), {
        clearingJobId,
        containerNumber: job.containerNumber,
      }),
      newAction('customsDeclaration', lang('Add declaration', 'Ongeza tamko'), { clearingJobId }),
      newAction('clientLedger', lang('Record payment', 'Rekodi malipo'), { clearingJobId }),
      customerLoginLink(job.clientId, job.clientName, async () =>
        (await forDialog(import('./client-account.tsx')))?.chooseClientAccount(job),
      ),
    ],
    extra: (
      <>
        <h3>{lang('Charges', 'Tozo')}</h3>
        <RecordLines
          most={50}
          empty={lang('No charge lines yet.', 'Bado hakuna tozo.')}
          lines={charges.map((charge) => ({
            type: 'clearing_charge',
            id: charge.chargeId,
            text: charge.chargeName ?? '',
            detail: formatMoney(charge.totalAmount),
            badge: statusLook(charge.status),
          }))}
        />
      </>
    ),
  };
}

/**
 * The needs of clearing_job match the two record types that describeJob reads through rowsOf. If
 * it comes to read another type, that type belongs in this list too.
 */
export const drawers: Drawers = {
  clearing_job: { needs: ['clearing_charge', 'client_ledger_entry'], describe: describeJob },
  clearing_quotation: {
    // The clearingJobId decides which action is offered. A quotation that has one opens its job;
    // one without it can be converted, if the user may keep clearing jobs. So a converted
    // quotation is not offered for conversion again.
    describe: ({ clearingJobId, ...quotation }) => ({
      figures: [{ label: WORDS.total(), value: formatMoney(quotation.totalAmount), strong: true }],
      actions: [
        clearingJobId && {
          label: lang('Open job', 'Fungua kazi'),
          run: () => openRecord('clearing_job', clearingJobId),
        },
        !clearingJobId &&
          mayKeep('clearing_job') && {
            label: lang('Convert to job', 'Geuza kuwa kazi'),
            icon: ArrowRightLeft,
            run: () => convertQuotation(quotation),
          },
      ],
      extra: (
        <Table<ChargeHead>
          cards
          label={lang('Lines', 'Mistari')}
          rows={quotation.lines ?? []}
          columns={[
            textColumn(TRADE.charge(), (line) => line.chargeName, { detail: (line) => label(line.chargeType) }),
            numberColumn(WORDS.quantity(), (line) => line.quantity),
            textColumn(WORDS.tax(), (line) => label(line.taxTreatment)),
            amountColumn(WORDS.amount(), headAmount),
          ]}
        />
      ),
    }),
  },
  clearing_package: {
    // Where the user may not keep packages, the entry is false instead of an action, and the
    // drawer offers no port check.
    describe: ({ packageId }) => ({
      actions: [
        mayKeep('clearing_package') && {
          label: lang('Check port status', 'Angalia hali bandarini'),
          icon: Ship,
          run: () => syncPortStatus(packageId),
        },
      ],
    }),
  },
  clearing_charge: {
    describe: (charge) => ({
      figures: [{ label: WORDS.total(), value: formatMoney(charge.totalAmount), strong: true }],
    }),
  },
  customs_declaration: {
    // A released declaration is no longer offered for sending, while one with another status, or
    // none at all, still is. Adding an HS line does not depend on the status here.
    describe: ({ declarationId, assessmentStatus, totalTaxesAmount }) => ({
      figures: [
        { label: lang('Assessment', 'Makadirio'), value: label(assessmentStatus) },
        { label: lang('Total taxes', 'Jumla ya kodi'), value: formatMoney(totalTaxesAmount), strong: true },
      ],
      actions: [
        assessmentStatus !== 'released' &&
          mayKeep('customs_declaration') && {
            label: lang('Send to TANCIS', 'Tuma TANCIS'),
            icon: Send,
            run: () => advanceTancis(declarationId),
          },
        newAction('customsHsLine', lang('Add HS line', 'Ongeza mstari wa HS'), { declarationId }),
      ],
    }),
  },
  customs_milestone: { describe: ({ milestoneType }) => ({ name: label(milestoneType) }) },
  customs_bond: { describe: ({ bondNumber }) => ({ name: bondNumber }) },
};
