/*
 * Builds the Paper object that a document is drawn from: its content, styles, accent colour and
 * page footer. brandedPaper makes the common shell from a title and the Branding, and letterPaper
 * wraps it with a Letterhead above the content and extra styles. Letterhead and SignatureBox are
 * the pieces that documents put inside that shell.
 */
import type { ComponentChildren } from 'preact';
import { vxTaxIdLine } from '#contract/documents/tax-id.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { accentProperties } from '#documents/letterhead/colours.ts';
import type { PdfDocument } from '#documents/pdf/capture-pdf.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Branding } from './branding.ts';
import paperStyles from './paper.css?inline';

/** One document, which the preview, the PDF and the printout all draw. */
export interface Paper extends PdfDocument {
  title: string;
  accent: string;
}

export function brandedPaper(title: string, branding: Branding, content: ComponentChildren): Paper {
  // Turns the brand colour's properties into CSS declarations, which go on .sheet ahead of the
  // shared stylesheet so that everything inside the sheet can inherit them.
  const colours = Object.entries(accentProperties(branding.brandColor)).map(([name, colour]) => `${name}:${colour}`);
  return {
    title,
    content,
    accent: branding.brandColor,
    styles: `.sheet{${colours.join(';')}}${paperStyles}`,
    // Called with the page and the page count, so the second of five pages reads "2 / 5".
    footer: (page, pageCount) => (
      <div class="mf-page-foot">
        <span>{dotted(branding.name, title)}</span>
        <span>{`${page} / ${pageCount}`}</span>
      </div>
    ),
  };
}

/**
 * Leaves out the TIN when it equals the licence number, so one number is not printed twice. With
 * no details at all, a general description takes the line's place.
 */
function credentials({ licenseNo, tin, branchName }: Branding): string {
  const parts = dotted(
    licenseNo && `${lang('License', 'Leseni')}: ${licenseNo}`,
    tin !== licenseNo && vxTaxIdLine('TIN', tin),
    branchName && `${WORDS.branch()}: ${branchName}`,
  );
  return parts || lang('Licensed Microfinance Institution', 'Taasisi ya Mikopo Iliyosajiliwa');
}

/**
 * Without a logo, the first letter of the trimmed name stands in, in upper case, or a hexagon if
 * the name is blank. The time is taken at drawing, so drawing the same paper later prints a later
 * time.
 */
export function Letterhead({ branding }: { branding: Branding }) {
  const { name, logoUrl, address, phone, email } = branding;
  const contact = dotted(
    address,
    phone && lang('Phone: ', 'Simu: ') + phone,
    email && lang('Email: ', 'Barua pepe: ') + email,
  );
  return (
    <div class="mf-rpt-brand-row">
      {logoUrl ? (
        <img class="mf-rpt-logo-img" src={logoUrl} alt="" />
      ) : (
        <div class="mf-rpt-logo">{name.trim().charAt(0).toUpperCase() || '⬢'}</div>
      )}
      <div class="mf-rpt-names">
        <div class="mf-rpt-tenant">{name}</div>
        <div class="mf-rpt-sub">{credentials(branding)}</div>
        {contact && <div class="mf-rpt-contact">{contact}</div>}
      </div>
      <div class="mf-rpt-meta">
        <div class="mf-rpt-meta-label">{lang('Generated', 'Imetolewa')}</div>
        <div class="mf-rpt-when">{formatDateTime(new Date())}</div>
      </div>
    </div>
  );
}

/** A document about one loan, under the lender's letterhead. */
export function letterPaper(title: string, branding: Branding, content: ComponentChildren, styles: string): Paper {
  const paper = brandedPaper(
    title,
    branding,
    <>
      <div class="mf-rpt-header">
        <Letterhead branding={branding} />
      </div>
      {content}
    </>,
  );
  // The document's own styles come last, so they win over shared rules of equal specificity.
  return { ...paper, styles: paper.styles + styles };
}

interface SignatureBoxProps {
  label: string;
  /** A member's stored signature. */
  picture?: string | undefined;
  /** In place of the line for the date. */
  caption?: string | undefined;
}

/**
 * Only a missing caption brings the date line with its 14 underscores. An empty string is kept and
 * leaves the line blank.
 */
export function SignatureBox({ label, picture, caption }: SignatureBoxProps) {
  return (
    <div class="mf-sig">
      <div class="mf-sig-space">{picture && <img src={picture} alt="signature" />}</div>
      <b>{label}</b>
      <div>{caption ?? `${WORDS.date()}: ${'_'.repeat(14)}`}</div>
    </div>
  );
}
