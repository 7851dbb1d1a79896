/*
 * Opens the three dialogs around a credit report: generating one for a client, sending one to its
 * client, and viewing one. Viewing leads on to the others' work, since its footer can download the
 * PDF or open the send dialog for the same report. The two form dialogs post through `lendingData`
 * and share the same way of wording a failure.
 */
import { Download } from 'lucide-preact';
import type { Channel } from '#contract/microfinance/lending-policy.ts';
import type { CreditReport } from '#contract/microfinance/reports/credit-report.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { CREDIT_WORDS, CreditFacts, languageChoice, ScoreFactors } from '#features/microfinance/credit-standing.tsx';
import { channels } from '#features/microfinance/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import { mfCan } from '../access.ts';
import { errorAndReason, lendingData } from '../lending-data.ts';
import { clientName, staffName } from '../names.ts';
import { ClientField } from '../pickers/record-pickers.tsx';
import { downloadCreditReportPdf } from './credit-downloads.ts';

/**
 * The annotation matters: without it `channel` would be inferred as a plain string. It also admits
 * `email`, which is added beside the `Channel` values.
 */
const BY_SMS: { channel: Channel | 'email' } = { channel: 'sms' };

/**
 * Asks only for the client. Score and grade are not entered here; they come back in the reply.
 */
export function generateCreditReport() {
  return openFormDialog({
    title: lang('New credit report', 'Ripoti mpya ya mkopo'),
    description: lang(
      "The score comes from the client's repayment record here.",
      'Alama zinatokana na historia ya marejesho ya mteja hapa.',
    ),
    size: 'small',
    submitLabel: lang('Generate', 'Tengeneza'),
    initial: { clientId: '' },
    // The acting user is read at the moment of submitting, so the report is credited to whoever is
    // signed in then.
    submit: ({ clientId }) =>
      lendingData.call('POST /mf/credit-reports/generate', { body: { clientId, generatedByUserId: actingUserId() } }),
    // Reads the score and grade from the reply, so the message tells the outcome before the report
    // is opened.
    success: ({ creditScore, riskGrade }) =>
      lang(
        `Credit report generated! Score: ${creditScore}, Grade: ${riskGrade}`,
        `Ripoti ya mkopo imetengenezwa! Alama: ${creditScore}, Daraja: ${riskGrade}`,
      ),
    failure: errorAndReason(),
    body: ({ fields }) => (
      <ClientField required={lang('Please select a client', 'Tafadhali chagua mteja')} field={fields.clientId} />
    ),
  });
}

/**
 * Starts with SMS chosen. The current language choice goes in the body next to the channel, as it
 * goes in the query when the PDF is downloaded.
 */
export function sendCreditReportToClient(report: CreditReport) {
  return openFormDialog({
    title: lang(`Send ${report.reportNumber}`, `Tuma ${report.reportNumber}`),
    description: lang(
      `${clientName(report)} gets the score and the grade. An email also carries the PDF.`,
      `${clientName(report)} atapata alama na daraja. Barua pepe hubeba PDF pia.`,
    ),
    size: 'small',
    submitLabel: WORDS.send(),
    initial: BY_SMS,
    // The whole report is given as `params`; the path itself names just `reportId`.
    submit: ({ channel }) =>
      lendingData.call('POST /mf/credit-reports/:reportId/send', {
        bare: true,
        params: report,
        body: { channel, ...languageChoice() },
      }),
    success: lang('Credit report sent.', 'Ripoti ya mkopo imetumwa.'),
    failure: errorAndReason(),
    // Email is appended after the shared channel options, so it comes last in the list.
    body: ({ fields }) => (
      <RadioField<Channel | 'email'>
        label={lang('Send by', 'Tuma kwa')}
        options={[...channels.options(), { value: 'email', label: WORDS.email() }]}
        field={fields.channel}
      />
    ),
  });
}

/**
 * Takes the report as it was when opened and shows that object throughout. The card explaining the
 * score is left out when the report carries no `factors`.
 */
export function viewCreditReport(report: CreditReport) {
  // Worked out once, before the dialog opens. Without the `credit_report` permission it is
  // `false`, and neither button is drawn.
  const footer = mfCan('credit_report') && (
    <>
      <Button icon={Download} onClick={() => downloadCreditReportPdf(report)}>
        PDF
      </Button>
      <Button variant="primary" onClick={() => void sendCreditReportToClient(report)}>
        {WORDS.send()}
      </Button>
    </>
  );
  return openDialog(() => (
    <Dialog
      title={clientName(report)}
      description={dotted(report.reportNumber, formatDateTime(report.generatedAt), staffName(report.generatedByUserId))}
      footer={footer}
    >
      <Stack>
        <CreditFacts {...report} />
        {report.factors && (
          <Card title={CREDIT_WORDS.madeUp()}>
            <ScoreFactors {...report} />
          </Card>
        )}
      </Stack>
    </Dialog>
  ));
}
