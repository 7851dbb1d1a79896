/*
 * Renders the step that settles the goal, the ad accounts, the campaign name and, for some drafts,
 * the budget. The accounts steer much of the rest: they decide whether Google's networks are
 * offered, whether one shared budget can be ticked and which lines the objective panel shows.
 * Toggling an account therefore also resets or adjusts what depended on the earlier choice. Simple
 * inputs are bound to fields of the flow, while choices with side effects go through flow.change.
 */
import {
  type AdAccount,
  accountName,
  canAdvertise,
  externalIdOf,
  platformLabel,
} from '#contract/ads-manager/account.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Text } from '#ui/display/text.tsx';
import { CheckboxGroupField, RadioField } from '#ui/form/choice-field.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { clientNameOf, ofLatestClient } from '../../frame/account-options.ts';
import { ADS_WORDS } from '../../frame/ads-words.ts';
import { PlatformMark } from '../../frame/marks.tsx';
import { FormPart, TickChip, TickChips, toggled } from '../../frame/tick-chips.tsx';
import { BriefBox } from '../assist/brief-box.tsx';
import { goalHints, goals, networks, objectiveLine } from '../draft/goals.ts';
import { budgetStep } from '../draft/step-checks.ts';
import { networksOf, onlyPlatform, platformsOf } from '../draft/targets.ts';
import { type OfFlow, suitedToAccounts } from '../flow.ts';
import { BudgetBox } from './budget-box.tsx';

/**
 * An account that cannot advertise shows the reason in place of its details, since its chip is
 * disabled and the user needs to know why. Any status note other than 'manager' gets the general
 * "not enabled" text.
 */
function accountLine(account: AdAccount): string {
  if (!canAdvertise(account)) {
    return account.statusNote === 'manager'
      ? lang('Manager account · cannot run ads', 'Akaunti ya meneja · haiwezi kutangaza')
      : lang('Not enabled on the platform yet', 'Bado haijawezeshwa jukwaani');
  }
  return dotted(clientNameOf(account), externalIdOf(account), account.currency);
}

function AccountChips({ flow }: OfFlow) {
  const { accounts, accountIds } = flow.draft;
  const label = ADS_WORDS.accounts();

  // Applies the click in two changes, and their order matters. The first stores the new account
  // ids; the second passes suitedToAccounts the draft as it stands after that, so it judges the
  // new accounts rather than the old ones.
  function toggle({ adAccountId, platform }: AdAccount) {
    // Pages are loaded per ad account, so a page picked earlier may not exist under the new
    // choice; the audience ids are emptied along with it. For other platforms this is false, and
    // spreading false adds nothing, so a Google click leaves the Meta choices as they were.
    const ofMeta = platform === 'meta' && { pageId: '', pageName: '', igId: '', audIds: [] };
    flow.change({ accountIds: ofLatestClient(accounts, toggled(accountIds, adAccountId)), ...ofMeta });
    flow.change(suitedToAccounts(flow.draft));
  }

  return (
    <FormPart title={lang('Where should it run?', 'Litangazwe wapi?')}>
      <TickChips label={label}>
        {accounts.map((account) => (
          <TickChip
            key={account.adAccountId}
            platform={account.platform}
            title={accountName(account)}
            detail={accountLine(account)}
            tooltip={dotted(accountName(account), platformLabel(account.platform), externalIdOf(account))}
            chosen={accountIds.includes(account.adAccountId)}
            disabled={!canAdvertise(account)}
            onClick={() => toggle(account)}
          />
        ))}
      </TickChips>
    </FormPart>
  );
}

/**
 * Stores the ticked networks in channels, with one exception: when 'app' is the last entry of the
 * ticked list it replaces the others. Ticking it after search, as ['search', 'app'], stores
 * ['app']. The extra fields follow the chosen networks: partner sites and Display for search, app
 * id and store for app.
 */
function GoogleNetworks({ flow }: OfFlow) {
  const { draft, fields } = flow;
  const chosen = networksOf(draft);
  // The app network is offered for at most one chosen account. With two accounts, even if just one
  // is Google's, the option disappears from the list.
  const standsAlone = draft.accountIds.length <= 1;
  return (
    <FormGrid>
      <CheckboxGroupField
        label={lang('Google networks', 'Mitandao ya Google')}
        hint={lang(
          'Each becomes a campaign of its own. An app campaign stands alone.',
          'Kila mmoja unakuwa kampeni yake. Kampeni ya programu husimama peke yake.',
        )}
        options={networks.options().filter(({ value }) => value !== 'app' || standsAlone)}
        value={chosen}
        onChange={(ticked) => flow.change({ channels: ticked.at(-1) === 'app' ? ['app'] : ticked })}
      />
      {chosen.includes('search') && (
        <>
          <CheckboxField
            label={lang('Search partner sites', 'Tovuti washirika za utafutaji')}
            field={fields.searchPartners}
          />
          <CheckboxField
            label={lang('Also on the Display network', 'Pia kwenye mtandao wa mabango')}
            field={fields.displayExpansion}
          />
        </>
      )}
      {chosen.includes('app') && (
        <>
          <TextField
            label={lang('App id', 'Kitambulisho cha programu')}
            placeholder="tz.co.duka.app"
            field={fields.appId}
          />
          <SelectField
            label={lang('Store', 'Duka la programu')}
            options={[
              { value: 'google', label: 'Google Play' },
              { value: 'apple', label: 'App Store' },
            ]}
            field={fields.appStore}
          />
        </>
      )}
    </FormGrid>
  );
}

function ObjectiveMap({ flow: { draft } }: OfFlow) {
  // Pairs each platform with the text for the current goal and networks, then drops platforms for
  // which there is no text.
  const lines = platformsOf(draft)
    .map((platform) => ({ platform, line: objectiveLine(draft.objective, platform, networksOf(draft)) }))
    .filter(({ line }) => line);
  // Without this the panel would show its heading above nothing, for example while no account is
  // chosen.
  if (lines.length === 0) return null;
  return (
    <Stack gap="tight" class="ads-panel">
      <Text size="small" tone="neutral">
        {lang('What this becomes on each platform', 'Hili linakuwa nini kwenye kila jukwaa')}
      </Text>
      {lines.map(({ platform, line }) => (
        <Row key={platform}>
          <PlatformMark platform={platform} />
          <strong>{platformLabel(platform)}</strong>
          {line}
        </Row>
      ))}
    </Stack>
  );
}

/**
 * The budget box appears here when budgetStep answers 1 for the draft. The shared budget tick
 * needs Meta as the sole platform, so adding a Google account hides it. Goal cards take label and
 * hint from two vocabularies keyed by the same values, so a new goal needs an entry in both. The
 * chosen goal's label serves as the placeholder of the name and is not stored as the name.
 */
export function CampaignStep({ flow }: OfFlow) {
  const { draft, fields } = flow;
  return (
    <>
      <RadioField
        label={lang('What do you want people to do?', 'Unataka watu wafanye nini?')}
        layout="cards"
        options={goals.values.map((value) => ({ value, label: goals.label(value), sub: goalHints.label(value) }))}
        field={fields.objective}
      />
      <AccountChips flow={flow} />
      {platformsOf(draft).includes('google') && <GoogleNetworks flow={flow} />}
      <ObjectiveMap flow={flow} />
      <TextField
        label={lang('Campaign name', 'Jina la kampeni')}
        placeholder={draft.objective && goals.label(draft.objective)}
        maxLength={120}
        field={fields.name}
      />
      {onlyPlatform(draft) === 'meta' && (
        <CheckboxField
          label={lang(
            'One budget for the whole campaign, shared by its ad sets',
            'Bajeti moja kwa kampeni nzima, kwa seti zake zote',
          )}
          field={fields.shareBudget}
        />
      )}
      {budgetStep(draft) === 1 && <BudgetBox flow={flow} />}
      <BriefBox flow={flow} />
    </>
  );
}
