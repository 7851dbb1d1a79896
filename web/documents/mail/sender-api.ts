import type { BrandingReply, MySender, SenderState } from '#contract/documents/sending.ts';
import { type Result } from '#core/request.ts';
import { companyName, tenant } from '#core/session/session-store.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import type { CompanyIdentity } from './mail-options.ts';

/** How the sheet reaches the member's own mailbox and signature. */
export interface SenderApi {
  load(): Promise<Result<SenderState>>;
  save(sender: MySender): Promise<Result>;
  remove(): Promise<Result>;
  saveSignature(signatureHtml: string): Promise<Result>;
}

export const NO_SENDER: SenderState = { sender: null, signatureHtml: '', defaultSignatureHtml: '', profile: null };

export const senderApi: SenderApi = {
  load: () => tenantApi.get('/email/my-sender'),
  save: (sender) => tenantApi.put('/email/my-sender', sender),
  remove: () => tenantApi.delete('/email/my-sender'),
  saveSignature: (signatureHtml) => tenantApi.put('/email/my-signature', { signatureHtml }),
};

/** The name and address that the company's mail goes out under; the session's when the server has none. */
export async function loadCompanyIdentity(): Promise<CompanyIdentity> {
  const reply = await tenantApi.get<Partial<BrandingReply>>('/email/branding');
  const branding = reply.ok ? reply.data.branding : undefined;
  return {
    companyName: branding?.companyName || companyName(),
    companyEmail: branding?.companyEmail || tenant.peek()?.email || tenant.peek()?.contactEmail || '',
  };
}
