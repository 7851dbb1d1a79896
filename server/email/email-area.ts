/*
 * Offers a company's members its e-mail branding, the sending of documents and messages, and their
 * own mailbox settings. The area is open to any member, but the two sending routes each name the
 * modules they belong to. Document sending is handed on whole, while a message is turned into
 * plain text here and may be wrapped in a letter before it goes to sendEmail.
 */
import { inBoth } from '#contract/both-languages.ts';
import { OUTREACH_MODULES } from '#contract/company/module-keys.ts';
import { sendDocumentRequest, sendMessageRequest } from '#contract/documents/sending.ts';
import { ownSenders } from '#server/notifications/own-senders.ts';
import { defineArea } from '#server/platform/area.ts';
import { companyOf } from '#server/platform/company/members.ts';
import { serve } from '#server/platform/serve.ts';
import { mailboxRoutes } from './mailboxes.ts';
import { sendDocument } from './send-document.ts';
import { letterText, sendEmail } from './send-email.ts';

export const emailArea = defineArea({
  modules: 'any-member',
  routes: [
    serve('GET /email/branding', (context) => {
      // A company without an email or logo gets empty strings, so the answer keeps the same
      // fields.
      const { displayName, email = '', logoUrl = '' } = companyOf(context);
      return {
        branding: { companyName: displayName, companyEmail: email, companyLogo: logoUrl },
        tenantSmtpConfigured: ownSenders.read(context).email !== undefined,
        platformFallbackAvailable: true,
      };
    }),

    serve(
      'POST /email/send-document',
      { body: sendDocumentRequest, modules: ['accounting', 'procurement', 'attorneys'] },
      (context) => sendDocument(context, context.body),
    ),

    serve('POST /email/send-message', { body: sendMessageRequest, modules: OUTREACH_MODULES }, (context) => {
      // A branded message gets a greeting and the company's name as signature, and one without a
      // recipient name opens with 'Dear Customer'. An unbranded message goes out as its own text.
      const { branded, recipientName, bodyHtml, toEmails, messageGroup } = context.body;
      const text = letterText(bodyHtml);
      const wrapped = inBoth([
        `Dear ${recipientName || 'Customer'},\n\n${text}\n\nKind regards,\n${companyOf(context).displayName}`,
        `Ndugu ${recipientName || 'Mteja'},\n\n${text}\n\nWako mwaminifu,\n${companyOf(context).displayName}`,
      ]);
      // The empty list means no attachments. The answer counts the addresses asked for, so three
      // addresses give 3.
      sendEmail(context, context.body, branded ? wrapped : text, [], { messageGroup });
      return { sent: toEmails.length };
    }),

    mailboxRoutes,
  ],
});
