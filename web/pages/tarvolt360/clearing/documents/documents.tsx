/*
 * Shows the customs documents screen: key figures on top and, below them, one of three panels
 * chosen by a tab. The shown signal holds the key of the chosen panel; a tab click writes it, the
 * screen renders again and PANELS supplies the component to draw. The figures are computed in View
 * itself, so they stay in place whichever tab is open. The duty tools and the vault come from
 * neighbouring modules, while the register lists for declarations are set up here.
 */
import { useSignal } from '@preact/signals';
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { label, statusLook } from '../../register/display.ts';
import { newAction } from '../../register/openers.ts';
import { Kpis } from '../../register/panels.tsx';
import { listOf } from '../../register/records.ts';
import { RegisterList, statusColumn } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { declarationNumber, jobColumn } from '../clearing-data.ts';
import { checklistRows } from '../jobs/job-rules.ts';
import { DutyCalculator, HsCatalogue } from './duty-calculator.tsx';
import { DutyReconciliation, LandedCost } from './duty-tables.tsx';
import { DocumentVault } from './vault.tsx';

/**
 * The calculator and the tariff reference share a grid so that a code can be looked up beside the
 * field it is typed into. The two tables below work on saved records and do not react to what is
 * typed in the calculator.
 */
function DutyTools() {
  return (
    <>
      <Grid align="start">
        <DutyCalculator />
        <HsCatalogue />
      </Grid>
      <LandedCost />
      <DutyReconciliation />
    </>
  );
}

/**
 * Lists declarations, their HS lines and the milestones of the jobs. For each list, needs names
 * the other record type that its cells refer to: the HS lines show a declaration number, so they
 * need customs_declaration, and the lists with a job column need clearing_job. A new column that
 * looks up another record type should have that type added to needs. Milestones show the
 * completion time and fall back on the planned one while a step is still open.
 */
function Declarations() {
  return (
    <>
      <RegisterList<'customs_declaration'>
        type="customs_declaration"
        needs={['clearing_job']}
        heading={lang('Customs declarations', 'Matamko ya forodha')}
        searchText={(declared) => [declared.declarationNumber, declared.customsOffice, declared.importerTin]}
        empty={lang('No customs declarations yet.', 'Bado hakuna matamko ya forodha.')}
        columns={[
          textColumn(TRADE.declaration(), (declared) => declarationNumber(declared.declarationId), { strong: true }),
          jobColumn(),
          badgeColumn(WORDS.status(), (declared) => statusLook(declared.assessmentStatus)),
          textColumn(TRADE.selectivity(), (declared) => label(declared.selectivityChannel), { phone: 'hidden' }),
          amountColumn(TRADE.customsValue(), (declared) => declared.customsValueAmount),
          amountColumn(lang('Taxes', 'Kodi'), (declared) => declared.totalTaxesAmount),
        ]}
      />
      <RegisterList<'customs_hs_line'>
        type="customs_hs_line"
        needs={['customs_declaration']}
        heading={lang('HS tariff lines', 'Mistari ya HS')}
        emptyAction={false}
        searchText={(line) => line.countryOfOrigin}
        empty={lang('No HS lines yet.', 'Bado hakuna mistari ya HS.')}
        columns={[
          textColumn(TRADE.hsCode(), (line) => line.hsCode, { strong: true }),
          textColumn(TRADE.declaration(), (line) => declarationNumber(line.declarationId)),
          textColumn(WORDS.description(), (line) => line.description, { phone: 'double' }),
          amountColumn(lang('Value', 'Thamani'), (line) => line.customsValueAmount),
          amountColumn(TRADE.duty(), (line) => line.dutyAmount),
          amountColumn('VAT', (line) => line.vatAmount),
        ]}
      />
      <RegisterList<'customs_milestone'>
        type="customs_milestone"
        needs={['clearing_job']}
        heading={lang('Customs milestones', 'Hatua za forodha')}
        emptyAction={false}
        empty={lang('No customs milestones yet.', 'Bado hakuna hatua za forodha.')}
        columns={[
          textColumn(lang('Milestone', 'Hatua'), (step) => label(step.milestoneType), { strong: true }),
          jobColumn(),
          statusColumn(),
          textColumn('TANSAD', (step) => step.tansadNumber, { phone: 'double' }),
          textColumn(TRADE.selectivity(), (step) => label(step.selectivityChannel)),
          dateColumn(TRADE.completed(), (step) => step.completedAt || step.plannedAt, {
            withTime: true,
            phone: 'double',
          }),
        ]}
      />
    </>
  );
}

/**
 * The keys are the tab values: they type the shown signal, and the options given to Tabs must use
 * the same ones. A new panel needs an entry here and an option there.
 */
const PANELS = { tools: DutyTools, declarations: Declarations, vault: DocumentVault };

export function View() {
  const shown = useSignal<keyof typeof PANELS>('tools');
  // The capital letter matters, since JSX takes a lower-case tag for an HTML element. Choosing
  // another tab changes the component type, so the old panel is unmounted and loses its local
  // state, such as a code typed into the calculator.
  const Panel = PANELS[shown.value];
  const jobs = listOf('clearing_job').data;
  // Stays undefined until the jobs are loaded, and the two checklist figures with it. Jobs that
  // isCounted rejects add no checklist rows, so they raise neither the required nor the verified
  // figure.
  const checklist = jobs && checklistRows(jobs.filter(isCounted));
  return (
    <Screen
      title={lang('Customs documents', 'Nyaraka za forodha')}
      mainAction={newAction('customsDeclaration', TRADE.declaration())}
      moreActions={[
        newAction('customsHsLine', lang('HS line', 'Mstari wa HS')),
        newAction('customsMilestone', lang('Milestone', 'Hatua')),
      ]}
    >
      <Kpis
        cards={[
          { label: lang('Required', 'Zinazohitajika'), value: checklist?.length },
          {
            label: lang('Verified', 'Zilizohakikiwa'),
            value: checklist?.filter(({ item }) => item.status === 'verified').length,
            tone: 'success',
          },
          {
            label: lang('Declarations', 'Matamko'),
            value: listOf('customs_declaration').data?.length,
          },
          {
            label: lang('HS lines', 'Mistari ya HS'),
            value: listOf('customs_hs_line').data?.length,
          },
        ]}
      />
      <Tabs
        label={lang('Customs documents', 'Nyaraka za forodha')}
        value={shown.value}
        onChange={(next) => (shown.value = next)}
        options={[
          { value: 'tools', label: lang('Duty tools', 'Zana za ushuru') },
          { value: 'declarations', label: lang('Declarations', 'Matamko') },
          { value: 'vault', label: lang('Checklists & vault', 'Orodha na hifadhi') },
        ]}
      />
      <Panel />
    </Screen>
  );
}
