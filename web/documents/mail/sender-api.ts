/*
 * Wraps the server calls for a member's own sender and signature, and finds the name and address
 * of the company. Loading fills absent fields with null or an empty string, so a successful result
 * has the full shape of `SenderState`. Saving and removing hand back the bare reply, so a caller
 * has to load again to see the new state.
 */
import type { MySender, SenderState } from '#contract/documents/sending.ts';
import { mapResult, type Result } from '#core/requests/request.ts';
import { companyData, companyInQuery } from '#core/session/company-data.ts';
import { companyName, tenant } from '#core/session/session-store.ts';
import type { CompanyIdentity } from './mail-options.ts';

/** How the sheet reaches the member's own mailbox and signature. */
export interface SenderApi {
  load(): Promise<Result<SenderState>>;
  save(sender: MySender): Promise<Result>;
  remove(): Promise<Result>;
  saveSignature(signatureHtml: string): Promise<Result>;
}

/**
 * The state before a load, after a failed one and without a `SenderApi`. It is one shared object,
 * so replace it and do not change it in place.
 */
export const NO_SENDER: SenderState = { sender: null, signatureHtml: '', defaultSignatureHtml: '', profile: null };

export const senderApi: SenderApi = {
  load: async () =>
    mapResult(await companyInQuery.call('GET /email/my-sender'), (state) => ({
      sender: state.sender ?? null,
      signatureHtml: state.signatureHtml ?? '',
      defaultSignatureHtml: state.defaultSignatureHtml ?? '',
      profile: state.profile ?? null,
    })),
  save: (sender) => companyInQuery.call('PUT /email/my-sender', { body: sender }),
  remove: () => companyInQuery.call('DELETE /email/my-sender'),
  saveSignature: (signatureHtml) => companyInQuery.call('PUT /email/my-signature', { body: { signatureHtml } }),
};

/** The name and address that the company's mail goes out under; the session's when the server has none. */
export async function loadCompanyIdentity(): Promise<CompanyIdentity> {
  const reply = await companyData.call('GET /email/branding');
  const branding = reply.ok ? reply.data.branding : undefined;
  // `||` also passes over empty strings, so a blank name from the server falls back to the
  // session's just as a failed call does.
  return {
    companyName: branding?.companyName || companyName(),
    companyEmail: branding?.companyEmail || tenant.peek()?.email || tenant.peek()?.contactEmail || '',
  };
}
