/*
 * Shows the company profile as a band with the registration numbers, three panels of facts and the
 * register of fixed assets. The figures come from profileSections, which the exports use as well,
 * so a change to the rows there reaches both screen and files. Loaded is given the rows of a
 * section and draws them once they are there. The PDF and DOCX buttons export the profile as a
 * whole, while the others save one section as text.
 */
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { companyName } from '#core/session/session-store.ts';
import { settingText, tenantSettings } from '#core/tenant-settings.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { CpaScreen } from '../cpa-screen.tsx';
import { FIRST_AMOUNT_COLUMN } from './profile-document.tsx';
import { exportCompanyProfileDOCX, exportCompanyProfilePDF, exportSectionAsText } from './profile-exports.ts';
import { profileSections, type ProfileSection } from './profile-sections.ts';
import './company-profile.css';

function CompanyBand() {
  const text = (key: string) => settingText(tenantSettings.data, key);
  // Numbers that are not filled in are left out together with their label, and the rest keep the
  // order written here. With only a TIN of 123 and a BRELA number of 456, the line reads "TIN 123
  // · BRELA 456".
  const registrations = Object.entries({ TIN: text('tin'), VRN: text('vrn'), BRELA: text('brn') }).filter(
    ([, number]) => number,
  );
  return (
    <div class="company-band">
      <Avatar name={companyName()} size="large" />
      <div>
        <h2>{companyName()}</h2>
        <p>{registrations.map((pair) => pair.join(' ')).join(' · ')}</p>
        <p>{text('address')}</p>
      </div>
    </div>
  );
}

/**
 * The default label is worked out whenever the button is drawn without one, not once when the
 * module loads, so it can follow the current language.
 */
function ExportButton({ section, label = WORDS.export() }: { section: ProfileSection; label?: string }) {
  return (
    <Button size="small" onClick={() => exportSectionAsText(section)}>
      {label}
    </Button>
  );
}

/**
 * Suits sections without headers, whose rows are pairs: the first cell becomes the label, the
 * second the value, and further cells would not be shown. Actions passed in take the place of the
 * text export and do not join it.
 */
function FactsPanel({ id, section, actions }: { id: string; section: ProfileSection; actions?: ComponentChildren }) {
  return (
    <Card id={id} title={section.title} actions={actions ?? <ExportButton section={section} />}>
      <Loaded resource={section.rows}>
        {(rows) => <Facts facts={rows.map(([label = '', value]) => ({ label, value }))} />}
      </Loaded>
    </Card>
  );
}

export function View() {
  const { details, employees, inventory, assets } = profileSections();
  // Cells are found by their position, so the headers must stay in the same order as the cells
  // that assetRow builds. FIRST_AMOUNT_COLUMN decides from which position on the columns are
  // aligned to the end, as suits figures.
  const assetColumns = assets.headers.map((header, place) =>
    textColumn(header, (row: string[]) => row[place], { align: place >= FIRST_AMOUNT_COLUMN ? 'end' : 'start' }),
  );
  const documentButtons = (
    <>
      <Button size="small" onClick={exportCompanyProfilePDF}>
        PDF
      </Button>
      <Button size="small" onClick={exportCompanyProfileDOCX}>
        DOCX
      </Button>
    </>
  );
  return (
    <CpaScreen title={lang('Company Profile', 'Wasifu wa Kampuni')}>
      <CompanyBand />
      <FactsPanel id="ai-cpa-details" section={details} actions={documentButtons} />
      <Grid>
        <FactsPanel id="ai-cpa-hr-summary" section={employees} />
        <FactsPanel id="ai-cpa-inventory-summary" section={inventory} />
      </Grid>
      <Card
        flush
        title={assets.title}
        actions={<ExportButton section={assets} label={lang('Export Full Register', 'Hamisha Daftari Zima')} />}
      >
        <Loaded resource={assets.rows}>
          {(rows) => (
            <Table
              cards
              columns={assetColumns}
              rows={rows}
              empty={lang('No fixed assets in the books.', 'Hakuna mali za kudumu vitabuni.')}
            />
          )}
        </Loaded>
      </Card>
    </CpaScreen>
  );
}
