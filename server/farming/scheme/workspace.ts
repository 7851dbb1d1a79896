/*
 * Builds one workspace page of the farming scheme: key figures, main panels and a side list of
 * things that need attention. The entry is workspaceOf, which looks the view up in PLANS; a plan
 * names its figures and the builders of its panels, and each builder turns the same scheme into
 * display rows. Small selectors near the top, such as those for active contracts and due
 * follow-ups, feed figures and panels alike, so both count by the same rule. The scheme is only
 * read, and days are measured against today() at the time of the call.
 */
import { inBoth } from '#contract/both-languages.ts';
import { addDays, daysBetween, today } from '#contract/calendar-day.ts';
import { CROP_STAGES, KNOWN_CROPS, GRADES, ISSUE_TYPES, listedWord } from '#contract/farming/scheme-words.ts';
import { isRecoverable, type SettlementStatus } from '#contract/farming/scheme.ts';
import {
  type AttentionItem,
  type Kpi,
  type Panel,
  type SecondaryView,
  SETTLEMENT_VIEWS,
} from '#contract/farming/workspace.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { grouped, inEither, kilos, line, type Scheme, shillings } from './scheme-figures.ts';

/**
 * Caps the attention list, the cards of a board lane, the advice list and the forecast. Tables
 * grouped by crop, region, farmer or grade are not cut, so their rows still cover the whole
 * scheme.
 */
const MOST_ITEMS = 8;

const kpi = (label: string, value: string | number, sub: string): Kpi => ({ label, value: String(value), sub });
const table = (title: string, headers: string[], rows: (string | number)[][]): Panel => ({
  kind: 'table',
  title,
  table: { headers, rows },
});

const active = ({ contracts }: Scheme) => contracts.filter(({ status }) => status === 'active');
const inStatus = ({ settlements }: Scheme, ...statuses: SettlementStatus[]) =>
  settlements.filter(({ status }) => statuses.includes(status));
const netOf = (listed: Scheme['settlements']) => shillings(sumBy(listed, ({ netPayable }) => netPayable));
/**
 * The limit is inclusive, so passing today returns visits due today and those already late, while
 * passing yesterday returns the late ones alone. Days are compared as plain strings, which works
 * only while they are written year first with padded months and days. A visit without a follow-up
 * day is left out.
 */
const followUpsBy = ({ visits }: Scheme, day: string) =>
  visits.filter(({ nextFollowUp }) => nextFollowUp && nextFollowUp <= day);
const ungraded = ({ intakes }: Scheme) => intakes.filter(({ status }) => status === 'received');
/**
 * An issue flag can be filled in and still mean that nothing is wrong, so a flag whose listed word
 * is None does not count as an issue.
 */
const flagged = ({ visits }: Scheme) =>
  visits.filter(({ issueFlag }) => issueFlag && listedWord(ISSUE_TYPES, issueFlag) !== 'None');
/**
 * Names the farmer if the visit has one, else the plot, else gives an empty string, so a card
 * title is never undefined.
 */
const visited = (scheme: Scheme, visit: Scheme['visits'][number]) =>
  (visit.farmerName && scheme.shownName(visit)) || visit.plotLabel || '';

/**
 * Computes all the figures at once, whichever the page will show; workspaceOf then picks by name.
 * Adding an entry here makes its name usable in the plans.
 */
function keyFigures(scheme: Scheme) {
  const waiting = inStatus(scheme, 'pending_review', 'approved');
  // There is no lower limit: a contract past its due day stays in this week's harvest as long as
  // some of its output is still expected. If today is the 10th, one due on the 17th counts, one
  // due on the 18th does not, and one due on the 2nd counts until it is delivered.
  const dueThisWeek = active(scheme).filter(
    (own) => own.dueDate && own.dueDate <= addDays(today(), 7) && scheme.stillExpected(own) > 0,
  );
  // Price times target is taken per contract before adding up, since prices differ: 1,000 units at
  // 500 and 2,000 at 600 are worth 1,700,000.
  const worth = shillings(sumBy(active(scheme), (own) => own.targetOutput * own.pricePerUnit));
  return {
    farmers: kpi(
      'Active Farmers',
      new Set(active(scheme).map(({ farmerId }) => farmerId)).size,
      inBoth([`${scheme.farmers.length} registered`, `${scheme.farmers.length} wamesajiliwa`]),
    ),
    contracts: kpi('Active Contracts', active(scheme).length, inBoth([`worth ${worth}`, `zenye thamani ya ${worth}`])),
    visits: kpi(
      'Visits Due Today',
      followUpsBy(scheme, today()).length,
      inBoth([
        `${followUpsBy(scheme, addDays(today(), -1)).length} overdue`,
        `${followUpsBy(scheme, addDays(today(), -1)).length} zimechelewa`,
      ]),
    ),
    issues: kpi(
      'Open Issues',
      flagged(scheme).length,
      inBoth([`from ${counted(scheme.visits.length, 'visit')}`, `kutoka ziara ${scheme.visits.length}`]),
    ),
    harvest: kpi(
      'Expected Harvest This Week',
      kilos(sumBy(dueThisWeek, scheme.stillExpected)),
      inBoth([counted(dueThisWeek.length, 'contract'), `mikataba ${dueThisWeek.length}`]),
    ),
    accepted: kpi(
      'Harvest Accepted',
      kilos(sumBy(scheme.intakes, ({ acceptedWeight }) => acceptedWeight)),
      inBoth([`${ungraded(scheme).length} to grade`, `${ungraded(scheme).length} bado kupangwa daraja`]),
    ),
    inputs: kpi(
      'Inputs Issued',
      shillings(sumBy(scheme.inputs, ({ cost }) => cost)),
      inBoth([counted(scheme.inputs.length, 'issue'), `migao ${scheme.inputs.length}`]),
    ),
    recovery: kpi('Recovery Exposure', shillings(scheme.toRecover), 'Inputs not yet recovered'),
    payments: kpi(
      'Payments Waiting',
      netOf(waiting),
      inBoth([counted(waiting.length, 'settlement'), `malipo ${waiting.length}`]),
    ),
  };
}

/**
 * Derived from the returned object, so a misspelt figure name in a plan or a role's list fails
 * type checking instead of leaving a gap on the page.
 */
type Figure = keyof ReturnType<typeof keyFigures>;

/** The page shows the first two, so each role has its own first. */
const OVERVIEW_FIGURES = new Map(
  Object.entries<Figure[]>({
    field_officer: ['visits', 'harvest', 'farmers', 'payments'],
    settlement_reviewer: ['payments', 'recovery', 'farmers', 'harvest'],
    executive: ['contracts', 'accepted', 'payments', 'recovery'],
  }),
);

/**
 * The order of the four groups is their priority: disputes, ungraded intakes, settlements waiting
 * for review or payment, then overdue visits. In the first three, the fields left after
 * destructuring go to shownName, so pulling a field it reads out of that rest would change the
 * name shown. The visit texts fall back to an empty day only to satisfy the types, as followUpsBy
 * has already dropped visits without one.
 */
function attention(scheme: Scheme): Panel {
  const items: AttentionItem[] = [
    ...inStatus(scheme, 'dispute').map(({ id, netPayable, ...own }) => ({
      title: inBoth([`${id} is disputed`, `${id} ina mgogoro`]),
      text: inBoth([
        `${scheme.shownName(own)} cannot be paid ${shillings(netPayable)} until it is resolved.`,
        `${scheme.shownName(own)} hawezi kulipwa ${shillings(netPayable)} kabla haujatatuliwa.`,
      ]),
      action: 'Resolve dispute',
      flow: 'dispute-resolve',
    })),
    ...ungraded(scheme).map(({ id, grossWeight, ...own }) => ({
      title: inBoth([`${id} is not graded`, `${id} haijapangwa daraja`]),
      text: inBoth([
        `${kilos(grossWeight)} from ${scheme.shownName(own)} is neither in stock nor settled.`,
        `${kilos(grossWeight)} za ${scheme.shownName(own)} haziko kwenye stoki wala hazijalipwa.`,
      ]),
      action: 'Grade intake',
      flow: 'intake-grade',
    })),
    ...inStatus(scheme, 'pending_review', 'approved').map(({ id, status, netPayable, ...own }) => ({
      title:
        status === 'approved'
          ? inBoth([`${id} is ready to pay`, `${id} iko tayari kulipwa`])
          : inBoth([`${id} awaits review`, `${id} inasubiri ukaguzi`]),
      text: inBoth([
        `${scheme.shownName(own)} is owed ${shillings(netPayable)}.`,
        `${scheme.shownName(own)} anadai ${shillings(netPayable)}.`,
      ]),
      action: 'Review settlement',
      flow: 'settlement',
    })),
    ...followUpsBy(scheme, addDays(today(), -1)).map((visit) => ({
      title: inBoth([`Overdue visit to ${visited(scheme, visit)}`, `Ziara iliyochelewa: ${visited(scheme, visit)}`]),
      text: inBoth([
        `The follow-up is ${counted(daysBetween(visit.nextFollowUp ?? '', today()), 'day')} late.`,
        `Ufuatiliaji umechelewa siku ${daysBetween(visit.nextFollowUp ?? '', today())}.`,
      ]),
      action: 'Record visit',
      flow: visit.farmerId ? 'visit-update' : 'visit',
    })),
  ];
  // The cut comes after the groups are joined, so later groups give way first. Five disputes and
  // four ungraded intakes fill the list with five and three, and no waiting settlement or late
  // visit appears.
  return { kind: 'attention', title: 'Needs Attention', items: items.slice(0, MOST_ITEMS) };
}

/**
 * Groups by the crop name as displayed, so spellings that inEither turns into the same text share
 * a row. stillExpected is handed to sumBy without its scheme, so it must not depend on `this`.
 */
function byCrop(scheme: Scheme): Panel {
  const rows = [...Map.groupBy(active(scheme), ({ crop }) => inEither(KNOWN_CROPS, crop))].map(([crop, own]) => [
    crop,
    own.length,
    kilos(sumBy(own, ({ targetOutput }) => targetOutput)),
    kilos(sumBy(own, scheme.stillExpected)),
    shillings(sumBy(own, ({ targetOutput, pricePerUnit }) => targetOutput * pricePerUnit)),
  ]);
  return table('Contracts by Crop', ['Crop', 'Contracts', 'Contracted', 'Still expected', 'Value'], rows);
}

/**
 * Counts all registered farmers, with or without a contract. Those without a region share one row
 * whose name is empty.
 */
function byRegion({ farmers }: Scheme): Panel {
  const rows = [...Map.groupBy(farmers, ({ region }) => region ?? '')].map(([region, own]) => [
    region,
    own.length,
    own.filter(({ kycStatus }) => kycStatus === 'Complete').length,
  ]);
  return table('Farmers by Region', ['Region', 'Farmers', 'KYC complete'], rows);
}

/**
 * One row per active contract, not per plot: a plot under two contracts is listed twice.
 */
function plots(scheme: Scheme): Panel {
  const rows = active(scheme).map((own) => [
    own.plotLabel ?? '',
    scheme.shownName(own),
    inEither(KNOWN_CROPS, own.crop),
    kilos(own.targetOutput),
  ]);
  return table('Contracted Plots', ['Plot', 'Farmer', 'Crop', 'Contracted'], rows);
}

/**
 * Keeps inputs that are recoverable and not yet fully recovered, then adds up what is left per
 * farmer: a cost of 100,000 with 30,000 recovered adds 70,000. Grouping is by farmerId, so two
 * farmers of the same name stay apart, and the name is read from the first input of the group.
 */
function toRecover(scheme: Scheme): Panel {
  const open = scheme.inputs.filter((input) => isRecoverable(input) && input.recovered < input.cost);
  const rows = [...Map.groupBy(open, ({ farmerId }) => farmerId).values()].map((own) => [
    own[0] ? scheme.shownName(own[0]) : '',
    own.length,
    shillings(sumBy(own, ({ cost, recovered }) => cost - recovered)),
  ]);
  return table('Still to Recover', ['Farmer', 'Inputs', 'Value'], rows);
}

/**
 * The number beside a lane's title counts the whole lane, while its cards stop at the limit:
 * twelve visits show as 12 with eight cards. Taking any iterable of pairs lets callers pass either
 * an array or the Map from a grouping.
 */
function visitBoard(scheme: Scheme, title: string, lanes: Iterable<[string, Scheme['visits']]>): Panel {
  return {
    kind: 'board',
    title,
    lanes: Array.from(lanes, ([name, own]) => ({
      title: name,
      meta: grouped(own.length),
      cards: own
        .slice(0, MOST_ITEMS)
        .map((visit) => ({ title: visited(scheme, visit), text: line(visit.plotLabel, visit.nextFollowUp) })),
      actionLabel: 'Record visit',
      actionFlow: 'visit',
    })),
  };
}

function followUps(scheme: Scheme): Panel {
  // The three tests below do not overlap, so a visit with a follow-up day lands in exactly one
  // lane; a visit without one is on no lane. Unlike stages, the lanes are fixed and stay on the
  // board when empty.
  const due = (test: (day: string) => boolean) =>
    scheme.visits.filter(({ nextFollowUp }) => nextFollowUp && test(nextFollowUp));
  return visitBoard(scheme, 'Follow-ups', [
    ['Overdue', due((day) => day < today())],
    ['Today', due((day) => day === today())],
    ['Upcoming', due((day) => day > today())],
  ]);
}

/**
 * Lanes exist only for stages that some visit has, in the order in which the visits first mention
 * them.
 */
const stages = (scheme: Scheme) =>
  visitBoard(
    scheme,
    'Crop Stages',
    Map.groupBy(scheme.visits, ({ stageObserved }) =>
      stageObserved ? inEither(CROP_STAGES, stageObserved) : inBoth(['Not recorded', 'Haijarekodiwa']),
    ),
  );

function advisories(scheme: Scheme): Panel {
  // Takes the end of the list and then reverses it, which gives the newest advice first only while
  // scheme.visits runs from oldest to newest. Of ten visits with notes, the tenth comes first and
  // the third last.
  const noted = scheme.visits.filter(({ notes }) => notes).slice(-MOST_ITEMS);
  return {
    kind: 'detail',
    title: 'Latest Advice',
    rows: noted.toReversed().map((visit) => ({ title: visited(scheme, visit), text: visit.notes })),
  };
}

function issues(scheme: Scheme): Panel {
  const items = flagged(scheme).map((visit) => ({
    title: visited(scheme, visit),
    text: visit.notes,
    badge: inEither(ISSUE_TYPES, visit.issueFlag),
    badgeClass: 'warn',
  }));
  return { kind: 'queue', title: 'Open Issues', items };
}

/**
 * Sorting comes before the cut, so the eight earliest due days remain. Contracts already past
 * their day are kept and lead the list. toSorted returns a new array, so the order inside the
 * scheme is untouched.
 */
function forecast(scheme: Scheme): Panel {
  const rows = active(scheme)
    .filter((contract) => contract.dueDate && scheme.stillExpected(contract) > 0)
    .toSorted((one, other) => String(one.dueDate).localeCompare(String(other.dueDate)))
    .slice(0, MOST_ITEMS)
    .map((own) => [
      own.dueDate ?? '',
      scheme.shownName(own),
      inEither(KNOWN_CROPS, own.crop),
      kilos(scheme.stillExpected(own)),
    ]);
  return table('Next Harvests', ['Due', 'Farmer', 'Crop', 'Still expected'], rows);
}

/**
 * Intakes still waiting for a grade are left out, so the accepted weights here can add up to less
 * than the intakes' gross weight.
 */
function grades({ intakes }: Scheme): Panel {
  const graded = intakes.filter(({ status }) => status === 'graded');
  const rows = [...Map.groupBy(graded, ({ grade }) => inEither(GRADES, grade))].map(([grade, own]) => [
    grade,
    kilos(sumBy(own, ({ acceptedWeight }) => acceptedWeight)),
    kilos(sumBy(own, ({ rejectWeight }) => rejectWeight)),
  ]);
  return table('Harvest by Grade', ['Grade', 'Accepted', 'Rejected'], rows);
}

/**
 * The first element lists the figures by name; whatever follows is a panel builder, run in that
 * order. A plan may have no builders at all.
 */
type ViewPlan = [figures: Figure[], ...panels: ((scheme: Scheme) => Panel)[]];

/**
 * Shared by the four settlement views. What tells them apart is the total that settlementTotal
 * puts in front of these figures.
 */
const SETTLEMENT_PLAN: ViewPlan = [['recovery', 'payments'], toRecover];

/**
 * The Record type demands a plan for each secondary view, so a new view cannot be added without
 * one. The trace view plans neither figures nor panels and still gets the attention list at the
 * side.
 */
const PLANS: Record<SecondaryView, ViewPlan> = {
  overview: [['payments', 'farmers', 'visits', 'harvest'], forecast, byCrop],
  'farmers-directory': [['farmers', 'contracts'], byRegion],
  'farms-plots': [['contracts', 'farmers'], plots],
  contracts: [['contracts', 'harvest'], byCrop],
  'input-distribution': [['inputs', 'recovery'], toRecover],
  'visit-board': [['visits', 'issues'], followUps],
  'crop-stages': [['visits', 'harvest'], stages],
  advisories: [['visits', 'issues'], advisories],
  issues: [['issues', 'visits'], issues],
  'harvest-forecast': [['harvest', 'accepted'], forecast],
  'intake-grading': [['accepted', 'payments'], grades],
  'pending-review': SETTLEMENT_PLAN,
  approved: SETTLEMENT_PLAN,
  paid: SETTLEMENT_PLAN,
  disputes: SETTLEMENT_PLAN,
  trace: [[]],
};

/**
 * Gives one extra figure for views tied to a settlement status and an empty list for the rest, so
 * the caller can spread the result without a check.
 */
function settlementTotal({ settlements }: Scheme, view: SecondaryView): Kpi[] {
  if (!SETTLEMENT_VIEWS[view]) return [];
  const listed = settlements.filter(({ status }) => status === SETTLEMENT_VIEWS[view]);
  return [kpi('Net Payable', netOf(listed), inBoth([counted(listed.length, 'settlement'), `malipo ${listed.length}`]))];
}

export function workspaceOf(scheme: Scheme, view: SecondaryView, role: string) {
  const [planned, ...panels] = PLANS[view];
  const figures = keyFigures(scheme);
  // Only the overview depends on the role. A field officer gets visits first; a role without its
  // own list falls back to the planned figures, beginning with payments.
  const names = (view === 'overview' && OVERVIEW_FIGURES.get(role)) || planned;
  return {
    kpis: [...settlementTotal(scheme, view), ...names.map((name) => figures[name])],
    main: panels.map((panel) => panel(scheme)),
    side: [attention(scheme)],
  };
}
