/*
 * Reports on clearing work in two ways: charts for daily management and a pack of tables for a
 * customs audit. The charts are drawn inside WithRecords, which is told the record types they
 * read, while the audit pack gets its own list of types and a function that builds its sections.
 * Both work from loaded records, so a new record type read in either part has to be added to its
 * list as well.
 */
import { stands } from '#contract/fleet/clearing/charge-rules.ts';
import { sumBy } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { AuditPack } from '../../register/audit-pack.tsx';
import { label } from '../../register/display.ts';
import { Bars, countBars, Kpis } from '../../register/panels.tsx';
import { rowsOf } from '../../register/records.ts';
import { WithRecords } from '../../register/register-list.tsx';
import { TRADE } from '../../register/trade-words.ts';
import { clearingClients } from '../accounts/account-rows.ts';
import { declarationNumber, isOfStandingDeclaration, isOfStandingJob, jobNumber } from '../clearing-data.ts';
import { clearingCards } from '../clearing-figures.ts';

/**
 * Jobs have no section of their own, but the others need them for job numbers and to leave out
 * what belongs to cancelled jobs.
 */
const AUDITED = [
  'clearing_job',
  'customs_declaration',
  'customs_hs_line',
  'cargo_permit',
  'customs_bond',
  'broker_credential',
] as const;

function auditPackSections() {
  // These two cells and validityHeaders belong together: both are spread at the end of a row and
  // must keep the same order and length.
  const validity = ({ expiresAt, status }: { expiresAt?: string; status?: string }) => [
    formatCalendarDate(expiresAt),
    label(status),
  ];
  const validityHeaders = [TRADE.expiry(), WORDS.status()];
  // Cells match headers by position alone, so a column has to be added in both places.
  // Declarations, tariff lines and permits are filtered by their job's status, and a tariff line
  // reaches its job through its declaration. Bonds and credentials are listed whatever their
  // status.
  return [
    {
      title: lang('Customs declarations', 'Matamko ya forodha'),
      headers: [TRADE.declaration(), TRADE.job(), 'TIN', TRADE.customsValue(), lang('Taxes', 'Kodi'), WORDS.status()],
      rows: rowsOf('customs_declaration')
        .filter(isOfStandingJob)
        .map((one) => [
          declarationNumber(one.declarationId),
          jobNumber(one.clearingJobId),
          one.importerTin,
          formatMoney(one.customsValueAmount),
          formatMoney(one.totalTaxesAmount),
          label(one.assessmentStatus),
        ]),
    },
    {
      title: lang('HS tariff lines', 'Mistari ya HS'),
      headers: [TRADE.hsCode(), TRADE.declaration(), WORDS.description(), TRADE.customsValue(), TRADE.duty(), 'VAT'],
      rows: rowsOf('customs_hs_line')
        .filter(isOfStandingDeclaration)
        .map((line) => [
          line.hsCode,
          declarationNumber(line.declarationId),
          line.description,
          ...[line.customsValueAmount, line.dutyAmount, line.vatAmount].map((amount) => formatMoney(amount)),
        ]),
    },
    {
      title: lang('Cargo permits', 'Vibali vya mizigo'),
      headers: [lang('Authority', 'Mamlaka'), WORDS.type(), TRADE.job(), ...validityHeaders],
      rows: rowsOf('cargo_permit')
        .filter(isOfStandingJob)
        .map((permit) => [permit.authority, permit.permitType, jobNumber(permit.clearingJobId), ...validity(permit)]),
    },
    {
      title: lang('Customs bonds', 'Dhamana za forodha'),
      headers: [WORDS.reference(), WORDS.amount(), ...validityHeaders],
      rows: rowsOf('customs_bond').map((bond) => [bond.bondNumber, formatMoney(bond.amount), ...validity(bond)]),
    },
    {
      title: lang('Broker credentials', 'Leseni za wakala'),
      headers: [WORDS.type(), WORDS.reference(), ...validityHeaders],
      rows: rowsOf('broker_credential').map((credential) => [
        label(credential.credentialType),
        credential.referenceNumber,
        ...validity(credential),
      ]),
    },
  ];
}

function Analysis() {
  const jobs = rowsOf('clearing_job');
  // Charges that do not stand are taken out before grouping, so they add to no bar. A missing or
  // empty category is gathered under "other".
  const byCategory = Map.groupBy(rowsOf('clearing_charge').filter(stands), (charge) => charge.category || 'other');
  // Clients who are settled or in credit are left out. Nothing is sorted here, so the first 8
  // shown below follow the order that clearingClients returns.
  const debtors = clearingClients(jobs, rowsOf('client_ledger_entry')).filter(({ balance }) => balance > 0);
  // The two job charts count cancelled jobs too, since the job list is not filtered, unlike the
  // active-jobs card above them.
  return (
    <Grid>
      <Card title={lang('Jobs by status', 'Kazi kwa hali')}>
        <Bars rows={countBars(jobs, (job) => job.status)} />
      </Card>
      <Card title={lang('Charges by category', 'Tozo kwa kundi')}>
        <Bars
          money
          rows={Array.from(byCategory, ([category, charges]) => ({
            label: label(category),
            amount: sumBy(charges, (charge) => charge.totalAmount),
          }))}
        />
      </Card>
      <Card title={lang('Clients who owe most', 'Wateja wanaodaiwa zaidi')}>
        <Bars money rows={debtors.slice(0, 8).map(({ name, balance }) => ({ label: name, amount: balance }))} />
      </Card>
      <Card title={lang('Jobs by transport mode', 'Kazi kwa usafiri')}>
        <Bars rows={countBars(jobs, (job) => job.transportMode)} />
      </Card>
    </Grid>
  );
}

export function View() {
  // Analysis is created within the callback, so its reads of the records take place when
  // WithRecords calls for the content. The audit sections are likewise passed as a function and
  // not as a finished list.
  return (
    <Screen title={lang('Clearing reports', 'Ripoti za ugomboaji')}>
      <Kpis cards={clearingCards()} />
      <WithRecords types={['clearing_job', 'clearing_charge', 'client_ledger_entry']}>{() => <Analysis />}</WithRecords>
      <AuditPack
        title={lang('TRA Customs Clearing Audit Pack', 'Jalada la Ukaguzi wa Forodha wa TRA')}
        needs={AUDITED}
        sections={auditPackSections}
      />
    </Screen>
  );
}
