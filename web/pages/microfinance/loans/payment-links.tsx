/*
 * Lists the payment links of one loan, checks whether a pending one has been paid, and sends the
 * client a reminder. Requests go through lendingData, and the texts shown afterwards depend on
 * what the server answers, not only on the request having succeeded.
 */
import type { Loan, PaymentLink } from '#contract/microfinance/loans/loan.ts';
import { lang } from '#core/language.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, dateColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { lendingData, serverReason } from '../lending-data.ts';
import { askChannelAndSend } from '../reminders/ask-channel.tsx';

/**
 * Codes without a third entry, pending and cancelled, name no tone of their own.
 */
const linkStatuses = vocabulary({
  pending: ['Waiting', 'Inasubiri'],
  paid: ['Paid', 'Imelipwa', 'success'],
  failed: ['Failed', 'Imeshindwa', 'danger'],
  cancelled: ['Cancelled', 'Imesitishwa'],
  expired: ['Expired', 'Imeisha muda', 'danger'],
  needs_review: ['Needs review', 'Inahitaji ukaguzi', 'warning'],
});

/**
 * Needs only the loan's id. The channel is asked for first and then reaches both the request and
 * the success text.
 */
export function sendPaymentReminder({ loanId }: Loan) {
  return askChannelAndSend({
    title: lang('Send Payment Reminder', 'Tuma Kumbusho la Malipo'),
    submitLabel: lang('Send Reminder', 'Tuma Kumbusho'),
    busyLabel: lang('Sending payment reminder with link...', 'Inatuma kumbusho la malipo na kiungo...'),
    send: (channel) =>
      lendingData.call('POST /mf/payment-links/send-reminder', { body: { loanId, channel }, sends: true }),
    // The link is optional in the answer. With one, it goes on a second line; without one, only
    // the confirmation is shown, with the channel in capitals, so "sms" reads as "SMS".
    success({ paymentLink }, channel) {
      const sent = `${lang('Reminder sent via', 'Kumbusho limetumwa kwa')} ${channel.toUpperCase()}!`;
      return paymentLink ? `${sent}\n${lang('Link', 'Kiungo')}: ${paymentLink}` : sent;
    },
  });
}

function checkPaymentLink({ linkId }: PaymentLink) {
  return runRequest({
    request: () => lendingData.call('POST /mf/payment-links/reconcile', { body: { linkId } }),
    failure: serverReason(),
    // The request can succeed although no money has come, so the status decides the message: only
    // paid reports a payment posted to the loan.
    success: ({ status }) =>
      status === 'paid'
        ? lang('Payment received and posted to the loan.', 'Malipo yamepokelewa na kuingizwa kwenye mkopo.')
        : lang('Not paid yet.', 'Bado halijalipwa.'),
  });
}

export function PaymentLinks({ loanId }: { loanId: string }) {
  // The loan's id is part of the query, so the list holds this loan's links alone. Among them only
  // pending ones offer the check.
  const links = lendingData.useList('GET /mf/payment-links', 'links?', { query: { loanId }, bare: true });
  return (
    <RecordList<PaymentLink>
      id="loan-paylinks-section"
      source={links}
      rowKey={({ linkId }) => linkId}
      search={false}
      paged={false}
      columns={[
        dateColumn(WORDS.date(), (link) => link.createdAt, { detail: (link) => link.note }),
        amountColumn(WORDS.amount(), (link) => link.amount),
        badgeColumn(WORDS.status(), (link) => linkStatuses.look(link.status)),
      ]}
      rowActions={(link) => [
        link.status === 'pending' && {
          label: lang('Check payment', 'Angalia malipo'),
          run: () => checkPaymentLink(link),
        },
      ]}
      empty={lang('No payment links yet.', 'Hakuna viungo vya malipo.')}
      emptyAction={false}
    />
  );
}
