/*
 * Lists the automation rules of the ads manager and lets a user run, pause or start one. View
 * draws the table from the per-client rule list, and a click on a row opens a drawer that spells
 * the same rule out as IF conditions and THEN actions. The table's row actions and the drawer's
 * footer share runRule and toggleRule, so a request behaves alike from either place. The small
 * text helpers are shared in the same way, which keeps table and drawer worded alike.
 */
import { Play, Plus } from 'lucide-preact';
import type { AutomationRule, RuleInput } from '#contract/ads-manager/automation.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { runPageAction } from '#core/page-navigation.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { adsData, perClient } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { runAds } from '../frame/failures.ts';
import { DrawerSection, openInfoDrawer } from '../frame/info-drawer.tsx';
import { statuses } from '../frame/marks.tsx';
import { ruleActions, ruleMetrics, ruleModes, ruleOperators, ruleSchedules, scopeText } from './rule-words.ts';

/**
 * perClient wraps a factory, so this is a function to call, not a list. View calls it again at
 * each render instead of holding on to one client's list.
 */
const rules = perClient(() => adsData.list('GET /ads-manager/rules', 'rules?'));

/**
 * A function rather than a constant, so that the language is looked up when the text is drawn and
 * not once at module load.
 */
const lastRunWord = () => lang('Last run', 'Mara ya mwisho');
const lastRunText = ({ lastRunAt }: AutomationRule) =>
  lastRunAt ? formatDateTime(lastRunAt) : lang('Never', 'Haijawahi');
/**
 * Names the action, not the state: an active rule offers pause, and a rule in any other status
 * offers start. toggleRule tests the status the same way, so the two must change together.
 */
const toggleLabel = ({ status }: AutomationRule) => (status === 'active' ? ADS_WORDS.pause() : ADS_WORDS.start());

/**
 * Joins metric, operator and formatted value in reading order. The type is taken from one element
 * of RuleInput's conditions, so it follows the contract when that changes.
 */
const conditionText = ({ metric, operator, value }: RuleInput['conditions'][number]) =>
  `${ruleMetrics.label(metric)} ${ruleOperators.label(operator)} ${formatNumber(value, 2)}`;

/**
 * Asks the server to run this one rule now and turns the answer into a message. A missing run
 * counts as no match. With a match, actionTaken is added after a dash when there is one, so
 * "pause" gives "The rule matched - pause". The inner parentheses matter, since + binds tighter
 * than the conditional.
 */
const runRule = ({ ruleId }: AutomationRule) =>
  runAds(
    () => adsData.call('POST /ads-manager/rules/:ruleId/run', { params: { ruleId } }),
    ({ run }) =>
      run?.matched
        ? lang('The rule matched', 'Kanuni imetimia') + (run.actionTaken ? ` - ${run.actionTaken}` : '')
        : lang('Nothing matched the rule', 'Hakuna kilichotimiza kanuni'),
  );

/**
 * Sends the wanted status, worked out from the rule as it was drawn: "active" asks for "paused",
 * anything else asks for "active". Sending the same request twice therefore asks for the same
 * status and doesn't flip it back.
 */
const toggleRule = ({ ruleId, status }: AutomationRule) =>
  runAds(() =>
    adsData.call('POST /ads-manager/rules/:ruleId/status', {
      params: { ruleId },
      body: { status: status === 'active' ? 'paused' : 'active' },
    }),
  );

/**
 * Shows the rule object it was given when the drawer opened. Since that copy doesn't follow later
 * changes, both footer buttons close the drawer once their request gives a truthy result, and
 * leave it open otherwise.
 */
function openRuleDrawer(rule: AutomationRule) {
  // The empty arrays stand in for undefined lists, so the maps below still run and the "No
  // conditions" and "No actions" texts can appear.
  const { scope, conditions = [], actions = [] } = rule;
  // Fallbacks fill what a rule may lack: mode "manual", schedule "continuous", a window of 24
  // hours. The window and the action value use ??, so a stored 0 is shown as 0 and isn't replaced.
  return openInfoDrawer((close) => ({
    kind: lang('Automation rule', 'Kanuni'),
    title: rule.name,
    rows: [
      [WORDS.status(), statuses.label(rule.status)],
      [lang('Mode', 'Mtindo'), ruleModes.label(rule.mode || 'manual')],
      [ADS_WORDS.scope(), scopeText(scope?.level, scope?.entityId)],
      [lang('Schedule', 'Ratiba'), ruleSchedules.label(rule.schedule || 'continuous')],
      [lastRunWord(), lastRunText(rule)],
      [lang('Last matched', 'Ilitimia mara ya mwisho'), !!rule.lastRunMatched],
    ],
    children: (
      <>
        <DrawerSection title={lang('IF', 'IKIWA')}>
          <ShortList most={Infinity} empty={lang('No conditions', 'Hakuna masharti')}>
            {conditions.map((condition, index) => (
              <Item
                key={index}
                title={conditionText(condition)}
                detail={lang(
                  `${condition.windowHours ?? 24} hour window`,
                  `ndani ya saa ${condition.windowHours ?? 24}`,
                )}
              />
            ))}
          </ShortList>
        </DrawerSection>
        <DrawerSection title={lang('THEN', 'BASI')}>
          <ShortList most={Infinity} empty={lang('No actions', 'Hakuna hatua')}>
            {actions.map(({ type, value }, index) => (
              <Item
                key={index}
                title={ruleActions.label(type)}
                detail={String(value ?? lang('No value', 'Hakuna thamani'))}
              />
            ))}
          </ShortList>
        </DrawerSection>
      </>
    ),
    footer: (
      <>
        <Button id="ruleDrawerRun" icon={Play} onClick={async () => (await runRule(rule)) && close()}>
          {ADS_WORDS.runNow()}
        </Button>
        <Button id="ruleDrawerToggle" variant="primary" onClick={async () => (await toggleRule(rule)) && close()}>
          {toggleLabel(rule)}
        </Button>
      </>
    ),
  }));
}

export function View() {
  // Runs before the list is drawn, on the same per-client resource that RecordList takes as its
  // source below.
  useFresh(rules());
  return (
    <Screen
      title={lang('Automation rules', 'Kanuni za kiotomatiki')}
      mainAction={{ label: lang('New rule', 'Kanuni mpya'), icon: Plus, run: () => runPageAction('ruleNew') }}
    >
      <RecordList<AutomationRule>
        source={rules()}
        rowKey={({ ruleId }) => ruleId}
        columns={[
          textColumn(WORDS.name(), ({ name }) => name, { strong: true }),
          textColumn(lang('If', 'Ikiwa'), ({ conditions }) => conditions?.map(conditionText).join(' · '), {
            phone: 'wide',
          }),
          textColumn(
            lang('Then', 'Basi'),
            ({ actions }) => actions?.map(({ type, value }) => `${ruleActions.label(type)} ${value ?? ''}`).join(' · '),
            { phone: 'double' },
          ),
          textColumn(lastRunWord(), lastRunText),
          badgeColumn(WORDS.status(), ({ status }) => statuses.look(status)),
        ]}
        rowActions={(rule) => [
          { label: ADS_WORDS.runNow(), icon: Play, run: () => runRule(rule) },
          { label: toggleLabel(rule), run: () => toggleRule(rule) },
        ]}
        onRowClick={openRuleDrawer}
        empty={lang(
          'No rules yet. A rule watches your figures and proposes what to do.',
          'Bado hakuna kanuni. Kanuni hufuatilia takwimu zako na kupendekeza cha kufanya.',
        )}
      />
    </Screen>
  );
}
