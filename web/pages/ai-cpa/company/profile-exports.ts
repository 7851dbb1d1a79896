/*
 * Saves the company profile in several forms, all built on the rows that the screen shows. The two
 * exports of the full profile go through printedSections, which refuses with a message unless the
 * data of the four sections is there. The text export takes a single section and treats missing
 * data as nothing to export. Where a file is saved, the success message appears only if the user
 * did not cancel.
 */
import { today } from '#contract/calendar-day.ts';
import { dotted } from '#core/dotted.ts';
import { saveCsv } from '#core/files/csv.ts';
import { saveFile } from '#core/files/save-file.ts';
import { lang } from '#core/language.ts';
import { openManagementReport } from '#documents/report-exports.ts';
import { branchOfPage } from '#features/financial-data/statement-requests.ts';
import { WORDS } from '#ui/common-words.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { orDash } from '#ui/present.ts';
import { shownRows } from '#ui/table/shown-rows.ts';
import { fiscalYear } from '../statements/chosen-statements.ts';
import { profileDocument, type PrintedSection } from './profile-document.tsx';
import { profileSections, type ProfileSection } from './profile-sections.ts';

/** Nothing while a panel is loading or has failed: a profile with a part missing would mislead. */
function printedSections(): PrintedSection[] | undefined {
  const { details, employees, inventory, assets } = profileSections();
  // These replace the headers of the screen for print, so they must keep the same number and order
  // of columns: the rows beneath them are the same.
  const assetHeaders = [
    lang('Asset', 'Mali'),
    WORDS.category(),
    lang('Acquired', 'Ilipopatikana'),
    lang('Cost (TSh)', 'Gharama (TSh)'),
    lang('NBV (TSh)', 'Thamani (TSh)'),
  ];
  const sections: ProfileSection[] = [details, employees, inventory, { ...assets, headers: assetHeaders }];
  // An empty list of rows passes this check, since it counts as loaded; only absent data stops the
  // export. Sections without rows, such as a register with no assets, are dropped further down.
  if (sections.some(({ rows }) => !dataOf(rows))) {
    toast(lang('Part of the profile has not loaded.', 'Sehemu ya wasifu haijapakiwa.'), 'error');
    return undefined;
  }
  return sections
    .map(({ title, headers = [], rows }) => ({
      title,
      headers,
      rows: (dataOf(rows) ?? []).map((row) => row.map(orDash)),
    }))
    .filter(({ rows }) => rows.length > 0);
}

export async function exportCompanyProfileDOCX(): Promise<void> {
  const sections = printedSections();
  // printedSections has already told the user why, so no second message is needed here or in the
  // PDF export.
  if (!sections) return;
  const file = new Blob([profileDocument(sections)], { type: 'application/vnd.ms-word' });
  const { canceled } = await saveFile(file, `company-profile-${today()}.doc`);
  if (!canceled) toast(lang('Company Profile exported as DOCX', 'Wasifu wa Kampuni umehamishwa kama DOCX'));
}

/** On the company's letterhead, ready to print or save as a PDF. */
export async function exportCompanyProfilePDF(): Promise<void> {
  // Sections of label and value pairs have no headers of their own, so they get these two for the
  // report; the asset register keeps its five.
  const factHeaders = [lang('Item', 'Kipengele'), lang('Detail', 'Maelezo')];
  const sections = printedSections()?.map((section) => ({
    ...section,
    headers: section.headers.length > 0 ? section.headers : factHeaders,
  }));
  const title = lang('Company Profile', 'Wasifu wa Kampuni');
  if (sections)
    await openManagementReport(
      { moduleLabel: title, managementTitle: title },
      { metrics: [], sections },
      dotted(fiscalYear().label, branchOfPage()),
      { print: true },
    );
}

const noData = () => toast(lang('No data to export', 'Hakuna data ya kuhamisha'), 'info');
/**
 * Replaces character by character without merging, so "Employee Summary (from HR & Payroll)"
 * becomes "employee-summary--from-hr---payroll-". Letters outside a to z turn into hyphens too.
 */
const safeTitle = (title: string) => title.replaceAll(/[^a-z\d]/gi, '-').toLowerCase();

/** Saves the first table of the panel that holds `control`, as it stands there. No button of the page does this. */
export async function cpaExportCSV(control: Element): Promise<void> {
  const panel = control.closest('.card');
  const rows = panel ? shownRows(panel) : [];
  if (rows.length === 0) return noData();
  const title = panel?.querySelector('h2')?.textContent.trim() || 'export';
  const { canceled } = await saveCsv(`${safeTitle(title)}.csv`, rows, 'quoted');
  if (!canceled) toast(lang('CSV exported: ', 'CSV imehamishwa: ') + title);
}

export async function exportSectionAsText({ title, headers, rows }: ProfileSection): Promise<void> {
  const filled = dataOf(rows) ?? [];
  // The first cell is a label and proves nothing, so it is skipped. A panel whose labels all stand
  // beside blank values counts as having no data, while a formatted zero counts as data.
  if (!filled.some((row) => row.slice(1).some(Boolean))) return noData();
  // Cells are parted by tabs and pass through orDash. The file starts with the title and a blank
  // line, then the headers if there are any, then lines such as "TIN Number", a tab and "123".
  const lines = [...(headers ? [headers] : []), ...filled].map((row) => row.map(orDash).join('\t'));
  const file = new Blob([[title, '', ...lines].join('\n')], { type: 'text/plain' });
  const { canceled } = await saveFile(file, `${safeTitle(title)}.txt`);
  if (!canceled) toast(lang('Exported: ', 'Imehamishwa: ') + title);
}
