/*
 * Keeps each member's own mailbox and e-mail signature in one record under their user id. Changes
 * go through change, which creates the record on first use and answers with the same state that
 * the GET route gives. The password is sealed before it is stored, and senderState leaves it out
 * of its answer.
 */
import * as v from 'valibot';
import { type MySender, mySenderRequest, type SenderState } from '#contract/documents/sending.ts';
import { companyOf } from '#server/platform/company/members.ts';
import type { MemberContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { serve } from '#server/platform/serve.ts';
import { defineCollection } from '#server/platform/store/collection.ts';

/**
 * The sender type leaves out the password, so code that reads a sender cannot pass it on by
 * accident. Every field but the id is optional, as a member may save a signature before a mailbox.
 */
interface MemberMail {
  userId: string;
  sender?: Omit<MySender, 'pass'> | undefined;
  sealedPassword?: string | undefined;
  signatureHtml?: string;
}

const memberMail = defineCollection<MemberMail, 'userId'>({
  name: 'member-mailboxes',
  module: 'messaging',
  noun: 'mailbox',
  idField: 'userId',
});

export function ownMailbox(context: MemberContext): MemberMail['sender'] {
  return memberMail.find(context, context.userId)?.sender;
}

function defaultSignature(context: MemberContext): string {
  const { fullName, phone } = context.member;
  // The ampersand must be replaced first, or the one written for an angle bracket would be escaped
  // again.
  const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
  // Missing parts vanish without an empty line: a member with no phone gets two lines, the name
  // and the company.
  return [fullName, companyOf(context).displayName, phone]
    .map((line) => (line ? `<div>${escaped(line)}</div>` : ''))
    .join('');
}

function senderState(context: MemberContext): SenderState {
  const stored = memberMail.find(context, context.userId);
  return {
    sender: stored?.sender ?? null,
    signatureHtml: stored?.signatureHtml ?? '',
    defaultSignatureHtml: defaultSignature(context),
    profile: { fullName: context.member.fullName, email: context.member.email },
  };
}

/**
 * The first change inserts the record and later ones update it, so callers pass just the fields
 * they mean to change.
 */
function change(context: MemberContext, changes: Omit<MemberMail, 'userId'>): SenderState {
  const { userId } = context;
  if (memberMail.find(context, userId)) memberMail.update(context, userId, changes);
  else memberMail.insert(context, { userId, ...changes });
  return senderState(context);
}

export const mailboxRoutes = [
  serve('GET /email/my-sender', senderState),

  // Mail goes to the outbox here, so the mailbox is taken on trust and never signed in to.
  serve('PUT /email/my-sender', { body: mySenderRequest }, (context) => {
    const { pass, ...sender } = context.body;
    const sealedPassword = pass ? context.secrets.seal(pass) : memberMail.find(context, context.userId)?.sealedPassword;
    if (!sealedPassword)
      refuse(400, 'password_required', [
        'Enter the password of your mailbox.',
        'Weka nenosiri la sanduku lako la barua.',
      ]);
    return change(context, { sender, sealedPassword });
  }),

  serve('DELETE /email/my-sender', (context) => change(context, { sender: undefined, sealedPassword: undefined })),

  serve('PUT /email/my-signature', { body: v.object({ signatureHtml: v.string() }) }, (context) =>
    change(context, context.body),
  ),
];
