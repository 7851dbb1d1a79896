/*
 * Draws one figure of the recruiting page as a card that switches between a weekly trend and a
 * breakdown by stage. The trend takes the moments from the card's own records and leaves the
 * arithmetic to `hiring-figures.ts`. The breakdown uses those records just for their candidate ids
 * and looks up the present stages in the shared `candidates` list.
 */
import { ChevronDown, ChevronUp, type LucideIcon } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import type { CandidateStage } from '#contract/recruiting/candidate.ts';
import { lang } from '#core/language.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded, type Loadable } from '#ui/feedback/loaded.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { candidates } from '../recruiting-records.ts';
import { BARS, miniBars, weeklyTrend } from './hiring-figures.ts';
import './stat-card.css';

/**
 * The least a record needs to be counted, which lets candidates, interviews, offers and hires
 * share one card.
 */
type Counted = { candidateId: string; createdAt?: string }[];

/**
 * The order here is the order on screen. A stage left out would drop its candidates from the
 * breakdown without a sign.
 */
const breakdownRows = (): [CandidateStage, string][] => [
  ['applied', lang('Application', 'Maombi')],
  ['interview', lang('Interviews', 'Usaili')],
  ['screening', lang('Shortlist', 'Orodha fupi')],
  ['offer', lang('Offer', 'Ofa')],
  ['rejected', lang('Rejected', 'Waliokataliwa')],
  ['hired', lang('Hired', 'Walioajiriwa')],
];

/** Where the candidates behind a figure stand now. */
function Breakdown({ records }: { records: Counted }) {
  // A set, so that a candidate with several records counts once: three interviews with two people
  // add up to 2 in the breakdown, while the trend shows 3.
  const ids = new Set(records.map(({ candidateId }) => candidateId));
  return (
    <Loaded resource={candidates}>
      {(all) => (
        <Facts
          layout="rows"
          facts={breakdownRows().map(([stage, label]) => ({
            label,
            value: all.filter((candidate) => candidate.stage === stage && ids.has(candidate.candidateId)).length,
          }))}
        />
      )}
    </Loaded>
  );
}

function ChangeChip({ percent }: { percent: number }) {
  // The arrow gives the direction and the number loses its sign: 50 reads '↑ 50%' and −25 reads '↓
  // 25%'. Zero lands in the second pair too, but is drawn below as a plain '0%' without arrow or
  // tone.
  const [arrow, tone] = percent > 0 ? ['↑ ', 'success' as const] : ['↓ ', 'danger' as const];
  return (
    <Row gap="tight">
      {percent === 0 ? <Badge>0%</Badge> : <Badge tone={tone}>{`${arrow}${Math.abs(percent)}%`}</Badge>}
      <small class="muted">{lang('vs last week', 'ukilinganisha na wiki iliyopita')}</small>
    </Row>
  );
}

function Trend({ records }: { records: Counted }) {
  const moments = records.map(({ createdAt }) => createdAt);
  const { value, weekly, pctVsLastWeek } = weeklyTrend(moments, today());
  // The large figure counts the records of whatever age, while the bars cover seven days, so the
  // two need not add up. Each bar brings its own x, y, width and height. The drawing is hidden
  // from screen readers, which still get the figure and the change.
  return (
    <Stack gap="small" align="start">
      <div class="hiring-trend">
        <strong class="figure">{value}</strong>
        <svg width={BARS.width} height={BARS.height} aria-hidden="true">
          {miniBars(weekly).map((bar) => (
            <rect {...bar} rx={1.5} />
          ))}
        </svg>
      </div>
      <ChangeChip percent={pctVsLastWeek} />
    </Stack>
  );
}

export function StatCard({ label, icon, source }: { label: string; icon: LucideIcon; source: Loadable<Counted> }) {
  // Kept per card, so opening one breakdown leaves the other cards as they are.
  const [showsBreakdown, setShowsBreakdown] = useState(false);
  const toggle = (
    <IconButton
      size="small"
      icon={showsBreakdown ? ChevronUp : ChevronDown}
      label={lang('Toggle breakdown', 'Onyesha au ficha mchanganuo')}
      aria-expanded={showsBreakdown}
      onClick={() => setShowsBreakdown(!showsBreakdown)}
    />
  );
  // The card's frame and its toggle stay outside `Loaded`, so they are there before the records
  // arrive.
  return (
    <Card class="hiring-stat" title={label} icon={icon} actions={toggle}>
      <Loaded resource={source}>
        {(records) => (showsBreakdown ? <Breakdown records={records} /> : <Trend records={records} />)}
      </Loaded>
    </Card>
  );
}
