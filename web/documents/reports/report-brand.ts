/*
 * Gathers what an exported report says of the company and of the member who prepares it. Both come
 * from the tenant's context and the session, and are made into ready lines of text, with an
 * optional signature image.
 */
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { dotted } from '#core/dotted.ts';
import { actingUserId, memberName } from '#core/session/session-store.ts';
import { safeImageUrl } from '../letterhead/safe-image-url.ts';
import { loadTenantContext } from '../letterhead/tenant-context.ts';

export interface ReportBrand {
  company: string;
  accent: string;
  logo: string;
  legal: string;
  contact: string;
  preparedBy: string;
  /** The address of the member's signature, if they have one. */
  signature?: string;
}

export async function loadReportBrand(): Promise<ReportBrand> {
  const { profile, settings } = await loadTenantContext();
  const staff = Array.isArray(settings.mfStaffProfiles) ? settings.mfStaffProfiles : [];
  // A member without a staff profile leaves this undefined, and the signature is then looked up
  // without an address.
  const own = staff.find((member) => member?.userId === actingUserId());
  // A legal name equal to the company's name is dropped, since it would print twice.
  const legalName = profile.legalName === profile.companyName ? '' : profile.legalName;
  return {
    company: profile.companyName,
    accent: profile.brandColor,
    logo: profile.logoUrl,
    legal: dotted(legalName, vxTaxIdLine('TIN', profile.tin), vxTaxIdLine('VRN', profile.vrn)),
    contact: dotted(profile.address, profile.phone && `Tel: ${profile.phone}`, profile.email, profile.website),
    preparedBy: memberName(),
    signature: safeImageUrl(own?.signatureUrl || own?.mfSignatureUrl),
  };
}
