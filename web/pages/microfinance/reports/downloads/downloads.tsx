/*
 * Offers the ready-made workbooks as tiles and turns a click into a saved Excel file. The click
 * starts the download and hands its promise to whilePreparing with the words to show. The download
 * then loads the records, has the workbook's own build function lay them out, and saves the
 * result.
 */
import { FileSpreadsheet } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { loadBranding } from '#features/microfinance/papers/branding.ts';
import { Tile } from '#ui/display/card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { say } from '../catalogue/builders.ts';
import { loadReportData, logAccess, whilePreparing } from '../report-data.ts';
import { saveReportAsExcel } from '../report-workbook.ts';
import { type Workbook, WORKBOOKS } from './workbooks.ts';

async function download({ baseName, title, build }: Workbook): Promise<void> {
  // The two loads do not depend on one another, so they run side by side.
  const [branding, data] = await Promise.all([loadBranding(), loadReportData('')]);
  // Without data nothing is built, logged or saved.
  if (!data) return;
  const content = build(data, tenantSettings.data?.mfStaffProfiles ?? []);
  // Logged after the build, so a build that throws leaves no entry.
  logAccess(`download.${baseName}`, 'excel', {});
  await saveReportAsExcel(baseName, { title: say(title), ...content }, branding.name);
}

export function Downloads() {
  return (
    <Grid columns={3}>
      {WORKBOOKS.map((workbook) => (
        <Tile
          key={workbook.baseName}
          icon={FileSpreadsheet}
          tone="success"
          title={say(workbook.title)}
          description={say(workbook.description)}
          onClick={() => whilePreparing(lang('Preparing report...', 'Inajiandaa...'), download(workbook))}
        />
      ))}
    </Grid>
  );
}
