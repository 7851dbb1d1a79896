import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { dotted } from '#core/dotted.ts';
import { memberName } from '#core/session/session-store.ts';
import { loadTenantContext } from '../letterhead/tenant-context.ts';

export interface ReportBrand {
  company: string;
  accent: string;
  logo: string;
  legal: string;
  contact: string;
  preparedBy: string;
}

export async function loadReportBrand(): Promise<ReportBrand> {
  const { profile } = await loadTenantContext();
  const legalName = profile.legalName === profile.companyName ? '' : profile.legalName;
  return {
    company: profile.companyName,
    accent: profile.brandColor,
    logo: profile.logoUrl,
    legal: dotted(legalName, vxTaxIdLine('TIN', profile.tin), vxTaxIdLine('VRN', profile.vrn)),
    contact: dotted(profile.address, profile.phone && `Tel: ${profile.phone}`, profile.email, profile.website),
    preparedBy: memberName(),
  };
}
