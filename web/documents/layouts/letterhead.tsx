/*
 * Draws the top of a document: the company's logo, name and contact rows on one side, the title,
 * reference and optional status on the other, and the template's header text below. The text rules
 * are exported apart from the markup, so another layout can reuse the rows, the brand block or the
 * title.
 */
import { documentLabel } from '#contract/documents/document-type.ts';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import type { LetterheadProfile } from '../letterhead/letterhead-profile.ts';
import type { DocumentTemplate } from '../templates/template-settings.ts';
import type { PrintJob } from './print-job.ts';

const MOST_COMPANY_ROWS = 5;

type TaxSwitches = Pick<DocumentTemplate, 'includeTin' | 'includeVrn'>;

export function companyRows(
  profile: LetterheadProfile,
  { includeTin, includeVrn }: TaxSwitches,
  most = MOST_COMPANY_ROWS,
): string[] {
  // The order is also the priority, since the cut is made from the end after blanks are removed.
  // With all seven rows filled and a limit of five, the e-mail address and website are left out. A
  // legal name equal to the company name is not repeated.
  return [
    profile.legalName === profile.companyName ? '' : profile.legalName,
    profile.address,
    includeTin ? vxTaxIdLine('TIN', profile.tin) : '',
    includeVrn ? vxTaxIdLine('VRN', profile.vrn) : '',
    profile.phone,
    profile.email,
    profile.website,
  ]
    .filter(Boolean)
    .slice(0, most);
}

function Logo({ profile }: { profile: LetterheadProfile }) {
  if (profile.logoUrl) return <img class="doc-logo" src={profile.logoUrl} alt="Logo" />;
  // The first letters of the first two words at most: 'Juma Trading Ltd' becomes JT, and a single
  // word gives one letter.
  const initials = profile.companyName.split(/\s+/, 2).map(([initial]) => initial);
  return <div class="doc-logo doc-logo-fallback">{initials.join('').toUpperCase()}</div>;
}

export function CompanyBrand({
  profile,
  withLogo,
  rows,
}: {
  profile: LetterheadProfile;
  withLogo: boolean;
  rows: string[];
}) {
  return (
    <div class="doc-brand">
      {withLogo && <Logo profile={profile} />}
      <div>
        <div class="doc-company-name">{profile.companyName}</div>
        <div class="doc-company-info">
          {rows.map((row) => (
            <div key={row}>{row}</div>
          ))}
        </div>
      </div>
    </div>
  );
}

export function documentTitle({ model }: PrintJob): string {
  return model.title || documentLabel(model.documentType);
}

/**
 * saysStatus is split off so that the rest is a plain job for documentTitle. A status needs both
 * this switch and a label in the model.
 */
export function Letterhead({ saysStatus, ...job }: PrintJob & { saysStatus: boolean }) {
  const { model, context, template } = job;
  return (
    <>
      <header class={`doc-header logo-${template.logoPos}`}>
        <CompanyBrand
          profile={context.profile}
          withLogo={template.includeLogo}
          rows={companyRows(context.profile, template)}
        />
        <div class="doc-title-block">
          <h1 class="doc-title">{documentTitle(job)}</h1>
          {model.referenceNumber && <div class="doc-reference">{model.referenceNumber}</div>}
          {saysStatus && model.statusLabel && <div class="doc-status">{model.statusLabel}</div>}
        </div>
      </header>
      {template.headerText && <p class="doc-header-text">{template.headerText}</p>}
    </>
  );
}
