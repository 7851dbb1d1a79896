/*
 * Builds a printable page in a window of its own and opens the print dialog on it. The window
 * comes first, then the company's profile for the letterhead and accent colour, then the markup.
 */
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { CompanyBrand, companyRows } from '#documents/layouts/letterhead.tsx';
import { renderPrintPage } from '#documents/layouts/print-page.tsx';
import { loadTenantContext } from '#documents/letterhead/tenant-context.ts';
import { openPrintableWindow, writePage } from '#documents/output/document-window.ts';
import { toast } from '#ui/feedback/toast.tsx';
import blockStyles from '#documents/layouts/blocks.css?inline';
import designStyles from '#documents/layouts/designs.css?inline';
import pageStyles from './print-page.css?inline';

/** Prints a page of headings, lists and tables under the company's letterhead. */
export async function printPage(title: string, content: ComponentChildren): Promise<void> {
  // Must stay ahead of the await: browsers tend to block a window that is opened once the click
  // that asked for it has passed.
  const target = openPrintableWindow();
  if (target.closed)
    return toast(lang('Allow pop-ups to print this record.', 'Ruhusu pop-up ili kuchapisha rekodi hii.'), 'error');
  const { profile } = await loadTenantContext();
  const page = (
    <article data-design="modern">
      <header class="doc-header">
        <CompanyBrand profile={profile} withLogo rows={companyRows(profile, { includeTin: true, includeVrn: true })} />
      </header>
      <h1>{title}</h1>
      <p class="printed-at">{`${lang('Printed', 'Imechapishwa')} ${formatDateTime(new Date())}`}</p>
      {content}
    </article>
  );
  // The style sheets are imported as text, because the new window does not share those of the app.
  const styles = blockStyles + designStyles + pageStyles;
  // The page has to be written before printing is asked for, else the dialog would get an empty
  // window.
  writePage(target, renderPrintPage({ title, accent: profile.brandColor, styles, content: page }));
  target.focus();
  target.print();
}
