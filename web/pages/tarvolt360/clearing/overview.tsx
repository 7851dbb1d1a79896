/*
 * Draws the clearing overview: count cards, the job board, a profit preview, an attention list and
 * a snapshot of checklists and milestones. The panels take no props and read the records straight
 * from the register, so they are placed inside WithRecords, which names the jobs and charges they
 * need. The attention card names its own longer list of types, and the count cards stand outside
 * the wrapper.
 */
import { chargeTotals } from '#contract/fleet/clearing/charge-rules.ts';
import { isCounted } from '#contract/fleet/fleet-rules.ts';
import { lang } from '#core/language.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { AttentionCard } from '../register/attention.tsx';
import { label, statusLook } from '../register/display.ts';
import { vatRate } from '../register/earnings.ts';
import { newAction } from '../register/openers.ts';
import { Bars, Kpis, RecordLines } from '../register/panels.tsx';
import { rowsOf } from '../register/records.ts';
import { WithRecords } from '../register/register-list.tsx';
import { clearingAttention } from './clearing-attention.ts';
import { clearingCards } from './clearing-figures.ts';
import { JobBoard } from './jobs/job-board.tsx';
import { checklistRows } from './jobs/job-rules.ts';

/**
 * Reads jobs and charges without loading them, so it belongs inside a WithRecords that names both
 * types.
 */
function ProfitBars() {
  // The VAT rate is read on each draw and not kept, so the totals are worked out with the rate of
  // that moment.
  const totals = chargeTotals(rowsOf('clearing_charge'), rowsOf('clearing_job'), vatRate());
  // Each key is used twice, to pick the sum from the totals and to find its label, and "as const"
  // lets the compiler check that the totals have it. The order of the keys is the order of the
  // bars.
  return (
    <Bars
      money
      rows={(['revenue', 'disbursement', 'expense', 'margin'] as const).map((key) => ({
        label: label(key),
        amount: totals[key],
      }))}
    />
  );
}

/**
 * Combines two views of the same jobs: document counts and lines from the checklists, and a
 * timeline from the jobs themselves.
 */
function Snapshot() {
  const jobs = rowsOf('clearing_job');
  // Only the checklists leave out jobs that isCounted rejects. The timeline below uses the
  // unfiltered jobs, so a job can appear there and have no checklist lines.
  const checklist = checklistRows(jobs.filter(isCounted));
  // Counts over the whole checklist and not over the lines shown: with 20 items of which 11 are
  // missing, the card says 11 although the list below stops at 8.
  const count = (status: string) => checklist.filter(({ item }) => item.status === status).length;
  // The open jobs figure is the first of clearingCards, taken by position, so reordering those
  // cards would put another number under this label. Checklist lines carry the id of their job,
  // and several lines may therefore share one. A job without a status is shown as a draft.
  return (
    <Card title={lang('Clearing snapshot', 'Hali ya ugomboaji')}>
      <Facts
        layout="rows"
        facts={[
          { label: lang('Open jobs', 'Kazi zilizo wazi'), value: clearingCards()[0].value },
          { label: lang('Missing docs', 'Nyaraka zinazokosekana'), value: count('missing') },
          { label: lang('Pending docs', 'Nyaraka zinazosubiriwa'), value: count('pending') },
        ]}
      />
      <h3>{lang('Visual checklist', 'Orodha ya nyaraka')}</h3>
      <RecordLines
        most={8}
        empty={lang('No checklist items yet.', 'Bado hakuna orodha ya nyaraka.')}
        lines={checklist.slice(0, 8).map(({ job, item }) => ({
          type: 'clearing_job',
          id: job.clearingJobId,
          text: label(item.label || item.key) || '-',
          detail: job.jobNumber,
          badge: statusLook(item.status),
        }))}
      />
      <h3>{lang('Milestone timeline', 'Hatua za kazi')}</h3>
      <RecordLines
        lines={jobs.slice(0, 8).map((job) => ({
          type: 'clearing_job',
          id: job.clearingJobId,
          text: `${job.jobNumber || '-'} - ${label(job.status || 'draft')}`,
        }))}
      />
    </Card>
  );
}

/**
 * The wrapper's content is a function, so the panels are not drawn before WithRecords calls it.
 */
export function View() {
  return (
    <Screen
      title={lang('Clearing & forwarding', 'Ugomboaji na usafirishaji')}
      description={lang('Clearing & forwarding jobs, documents and charges', 'Kazi za ugomboaji, nyaraka na tozo')}
      mainAction={newAction('clearing', lang('New clearing job', 'Kazi mpya ya ugomboaji'))}
    >
      <div class="vxmh-repeat">
        <Kpis cards={clearingCards()} />
      </div>
      <WithRecords types={['clearing_job', 'clearing_charge']}>
        {() => (
          <>
            <Card title={lang('Clearing pipeline', 'Mchakato wa ugomboaji')}>
              <JobBoard />
            </Card>
            <Grid columns="main-side" align="start">
              <Stack>
                <Card title={lang('Profit preview', 'Makadirio ya faida')}>
                  <ProfitBars />
                </Card>
                <AttentionCard
                  title={lang('Attention — missing documents', 'Zingatia — nyaraka zinazokosekana')}
                  needs={['clearing_job', 'clearing_package', 'broker_credential', 'cargo_permit', 'customs_bond']}
                  own={clearingAttention}
                />
              </Stack>
              <Snapshot />
            </Grid>
          </>
        )}
      </WithRecords>
    </Screen>
  );
}
