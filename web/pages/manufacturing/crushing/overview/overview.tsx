/*
 * Builds the crushing overview page. View asks for the log and the tank data to be kept fresh and
 * holds the body behind the settings, since Pipeline orders and names its stages from them.
 * Dashboard then reads the current role's access and takes the log once, as a function from record
 * type to records. It hands that function to Pipeline, which counts records, and to Queue, which
 * lists those under certification. Verdicts go through decisionsOn in certify.ts, which also owns
 * queueFilter, so the tab picked here and a saved verdict write to the same signal.
 */
import { Plus } from 'lucide-preact';
import { inTenantOrder, unitName } from '#contract/company/scope-units.ts';
import { detailNumber, detailText, type ManufacturingAction } from '#contract/manufacturing/action.ts';
import { CERTIFIABLE_TYPES, CRUSHING_SCOPE_UNITS, TYPE } from '#contract/manufacturing/crushing/chain.ts';
import { certificationOf } from '#contract/manufacturing/shared-mode/certification.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { dateColumn, textColumn } from '#ui/table/columns.tsx';
import { flowAction, openFlow } from '../../forms/open-flow.ts';
import { allBranches } from '../../frame/records-place.ts';
import { usualTypeLabel } from '../../history/action-words.ts';
import { CertificationQueue } from '../../shared-mode/certification-queue.tsx';
import { PipelineStrip } from '../../shared-mode/pipeline-strip.tsx';
import { RoleDashboard } from '../../shared-mode/role-dashboard.tsx';
import { fleetTanks } from '../fleet/fleet-register.ts';
import { crushingFmt } from '../frame/figures.ts';
import { ROLE_SWITCH } from '../frame/names.ts';
import { isOn, roles, settings, settingsStore } from '../frame/quarry.ts';
import { decisionsOn, filterOf, type QueueFilter, queueFilter } from '../records/certify.ts';
import { approvalColumn } from '../records/type-list.tsx';
import { crushingLog, flowsInForce, kpisInForce, type Log } from './kpis.ts';
import { StagePicture } from './stage-picture.tsx';

/**
 * Picks the hint for an empty pipeline from the stages that are switched on, so it does not point
 * to a stage that is off. The order of the tests is the order of preference: with both tickets and
 * runs on, the ticket wording wins.
 */
function firstStep(): string {
  if (isOn(TYPE.ticket)) {
    return lang(
      'Record a weighbridge ticket or quarry activity to see the value chain fill in.',
      'Rekodi tiketi ya mzani au shughuli ya machimbo kuona mnyororo ukijaa.',
    );
  }
  // Either type is enough, so a tenant with blasts but no activity stage still gets the activity
  // wording.
  if (isOn(TYPE.activity) || isOn(TYPE.blast)) {
    return lang(
      'Record quarry activity to see the value chain fill in.',
      'Rekodi shughuli ya machimbo kuona mnyororo ukijaa.',
    );
  }
  // With runs off as well, the hint names no stage, which covers a tenant that has, say, just
  // mixing switched on.
  return isOn(TYPE.run)
    ? lang('Record a crusher run to see the value chain fill in.', 'Rekodi mzunguko wa kusaga kuona mnyororo ukijaa.')
    : lang(
        'Record the first stage you run to see the value chain fill in.',
        'Rekodi hatua ya kwanza unayoendesha kuona mnyororo ukijaa.',
      );
}

function Pipeline({ log }: { log: Log }) {
  // Sorting comes before the filter, so switching a stage off closes its gap and leaves the order
  // of the rest alone. The unit's id picks the picture, while its type picks the records to count.
  const steps = inTenantOrder(CRUSHING_SCOPE_UNITS, settings())
    .filter(({ type }) => isOn(type))
    .map((unit) => ({
      name: lang(...unitName(unit, settings())),
      picture: <StagePicture id={unit.id} />,
      count: log(unit.type).length,
    }));
  return (
    <Card
      title={lang('Value chain', 'Mnyororo wa thamani')}
      description={lang('Records at each stage', 'Rekodi katika kila hatua')}
    >
      <PipelineStrip steps={steps} empty={firstStep()} />
    </Card>
  );
}

function recordLine({ details }: ManufacturingAction): string {
  // The text is tested before the number is formatted, so a record without the field gives an
  // empty string and not "0 kg". A ticket has no 'Hours used', for instance, and an equipment card
  // has no 'Net (kg)'; one line serves both.
  const withUnit = (key: string, unit: string) =>
    detailText(details, key) && `${crushingFmt(detailNumber(details, key))} ${unit}`;
  const facts = ['Vehicle', 'Product', 'Operator'].map((key) => detailText(details, key));
  return dotted(...facts, withUnit('Net (kg)', 'kg'), withUnit('Hours used', 'h'), withUnit('Fuel issued (L)', 'L'));
}

/** Whatever the scope: a stage that was switched off must not hide what still waits. */
function Queue({ log }: { log: Log }) {
  // A record whose certification status is empty never entered certification and is dropped here.
  // The queue hides itself when nothing is left, but stays when just the chosen tab is empty, so
  // the user can still switch tabs.
  const reviewed = CERTIFIABLE_TYPES.flatMap(log).filter(certificationOf);
  if (reviewed.length === 0) return null;
  const options: { value: QueueFilter; label: string }[] = [
    { value: 'waiting', label: lang('Waiting', 'Inasubiri') },
    { value: 'approved', label: lang('Approved', 'Imekubaliwa') },
    { value: 'rejected', label: lang('Rejected', 'Imekataliwa') },
  ];
  return (
    <CertificationQueue
      records={reviewed.filter((record) => filterOf(certificationOf(record)) === queueFilter.value)}
      empty={lang('Nothing here.', 'Hakuna kitu hapa.')}
      controls={
        <Segmented
          label={WORDS.status()}
          options={options}
          value={queueFilter.value}
          onChange={(value) => (queueFilter.value = value)}
        />
      }
      columns={[
        textColumn(
          lang('Record', 'Rekodi'),
          ({ actionType, details }) =>
            `${usualTypeLabel(actionType)}: ${detailText(details, 'Ticket ID', 'Equipment')}`,
          { strong: true, phone: 'title', detail: recordLine },
        ),
        queueFilter.value === 'approved' &&
          dateColumn(
            lang('Approved at', 'Ilikubaliwa'),
            ({ details, updatedAt }) => detailText(details, 'certifiedAt') || updatedAt,
            { withTime: true },
          ),
        approvalColumn(),
      ]}
      decisions={decisionsOn}
    />
  );
}

function Dashboard() {
  const { role, seesPrices, certifies, isSuspended } = roles.access.value;
  // Undefined both for a suspended role and while the log has not loaded; either way the pipeline
  // and the queue below are left out.
  const log = isSuspended ? undefined : crushingLog.data;
  // flowAction may give nothing for a flow, hence the guard before the icon is spread in; the
  // falsy entry stays in the list that RoleDashboard receives.
  const quickActions = flowsInForce()
    .map((flow) => flowAction(flow, usualTypeLabel(flow)))
    .map((action) => action && { ...action, icon: Plus });
  const noKpis = lang(
    'No KPIs set for this role yet — configure them in Role & Scope → Custom roles.',
    'Hakuna KPI kwa jukumu hili bado — sanidi kwenye Jukumu & Upeo → Majukumu maalum.',
  );
  // Suspension comes first, as it explains the blank page better than missing KPIs would. With no
  // role at all, the falsy role itself is passed on and the KPI advice is not shown.
  const empty = isSuspended
    ? lang('Your role is suspended. Ask an administrator.', 'Jukumu lako limesimamishwa. Wasiliana na msimamizi.')
    : role && noKpis;
  return (
    <>
      <RoleDashboard
        source={crushingLog}
        kpis={kpisInForce()}
        seesPrices={seesPrices}
        quickActions={quickActions}
        empty={empty}
      />
      {log && <Pipeline log={log} />}
      {log && certifies && <Queue log={log} />}
    </>
  );
}

/**
 * Reads the role for the header itself, so the title line and the role switch are there even while
 * the settings load. The switch needs both a current role and the right to view as another.
 */
export function View() {
  useFresh(crushingLog, 30_000);
  useFresh(fleetTanks, 30_000);
  const { role } = roles.access.value;
  const switchRole = { label: lang('Switch role', 'Badilisha jukumu'), run: () => openFlow(ROLE_SWITCH) };
  // A failed settings request leaves the body out altogether; in other states Loaded decides when
  // Dashboard may render, and Dashboard relies on that to read settings.
  return (
    <Screen
      title={WORDS.overview()}
      description={dotted(role && `${lang('Working as', 'Unafanya kazi kama')}: ${roles.labelOf(role)}`, allBranches())}
      moreActions={[Boolean(role) && roles.mayViewAs() && switchRole]}
    >
      {settingsStore.resource.state.value.status !== 'failed' && (
        <Loaded resource={settingsStore.resource}>{() => <Dashboard />}</Loaded>
      )}
    </Screen>
  );
}
