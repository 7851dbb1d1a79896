/*
 * Sends a finished report to the client over the chosen channels and notes the sendings on the
 * report. The checked order supplies channels, addresses and text, and the report supplies
 * defaults and the file name. One message is built and dispatched per channel, and the delivery
 * list is written back once, after the loop.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { now } from '#contract/clock.ts';
import { type ChannelResults, letter } from '#contract/documents/sending.ts';
import { trimmedText } from '#contract/field-shapes.ts';
import { isReachablePhone } from '#contract/phone-number.ts';
import { dispatchMessage } from '#server/messaging/sent-messages.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { plainText } from '#server/platform/safe-article.ts';
import { engagementReports, reportFileName, requireFormat, type StoredReport } from './report-records.ts';
import { wordsOf } from './report-words.ts';

export const deliveryInput = v.object({
  ...letter.entries,
  channels: v.pipe(
    v.array(v.picklist(['email', 'sms', 'whatsapp'])),
    v.nonEmpty(inBoth(['Choose a channel.', 'Chagua njia ya kutuma.'])),
  ),
  recipientPhone: trimmedText,
});

/** E-mail and WhatsApp carry the PDF; an SMS carries the text alone. */
export function deliverReport(
  context: TenantContext,
  report: StoredReport,
  order: v.InferOutput<typeof deliveryInput>,
) {
  // Comes first, so that an attached report with no PDF is refused before any message goes out.
  requireFormat(report, 'pdf');
  const { title } = wordsOf(report.language);
  // The defaults apply only to fields left out of the order: without a subject or body, the
  // report's title in its own language serves as both.
  const { channels, recipientPhone, toEmails = [], subject = title, bodyHtml = title } = order;
  const pdfName = `${reportFileName(report)}.pdf`;
  // A copy, so the loop adds to its own list and the earlier deliveries stay in front of the new
  // ones.
  const deliveries = [...(report.deliveries ?? [])];
  const channelResults: ChannelResults = {};

  // The set drops repeats: email, sms, email sends one e-mail and one SMS, in that order.
  for (const channel of new Set(channels)) {
    const isMail = channel === 'email';
    if (isMail && toEmails.length === 0)
      refuse(400, 'email_required', ['Add at least one recipient.', 'Weka angalau mpokeaji mmoja.']);
    if (!isMail && !isReachablePhone(recipientPhone))
      refuse(400, 'invalid_phone', ['Enter a valid phone number.', 'Weka namba sahihi ya simu.']);
    const to = isMail ? toEmails.join(', ') : recipientPhone;
    // Files named in the order replace the report's PDF, but for e-mail only. WhatsApp gets the
    // PDF name even when the order lists attachments.
    const files = isMail && order.attachments?.length ? order.attachments.map(({ filename }) => filename) : [pdfName];
    const message = {
      channel,
      to,
      subject,
      text: plainText(bodyHtml),
      ...(isMail && { cc: order.ccEmails, bcc: order.bccEmails }),
      ...(channel !== 'sms' && { attachments: files }),
    };
    dispatchMessage(context, message, { aboutId: report.matterIds });
    channelResults[channel] = { status: 'sent' };
    if (channel !== 'sms') deliveries.push({ channel, to, at: now().toISOString(), status: 'sent' });
  }
  engagementReports.update(context, report.reportId, { deliveries });
  return { channelResults };
}
