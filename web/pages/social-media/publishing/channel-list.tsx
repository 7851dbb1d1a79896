/*
 * Shows the connected accounts of a publishing form and lets the user tick them one by one, by
 * network or by group. The caller owns the list of ticked ids as a signal, and each of the three
 * ways writes to that same signal, so chips, checkboxes and the summary stay in step. The profile
 * list is hidden at first, and the names of the ticked accounts stand in its place.
 */
import { type Signal, useSignal } from '@preact/signals';
import { Users } from 'lucide-preact';
import { connectionName, providerLabel, type SocialConnection } from '#contract/social-media/connection.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { profileLabel, ProviderChip } from '../connections/providers.tsx';
import { providersOf } from '../posts/post-rules.ts';
import { chooseChannelGroup } from './channel-groups.tsx';

/**
 * Longest list of profiles shown without unfolding or searching.
 */
const FOLD = 10;

interface ChannelListProps {
  accounts: readonly SocialConnection[];
  /**
   * Holds connection ids, not accounts. The array is replaced and not changed in place, because a
   * signal tells its readers only about a new value.
   */
  ticked: Signal<string[]>;
}

function tick(ticked: Signal<string[]>, ids: string[], on: boolean): void {
  // The ids are taken out first and then added at the end, so none can stand twice. From [a, b],
  // ticking [b, c] gives [a, b, c] and unticking [b, c] gives [a].
  ticked.value = [...ticked.value.filter((id) => !ids.includes(id)), ...(on ? ids : [])];
}

function ProviderToggle({ provider, accounts, ticked }: ChannelListProps & { provider: string }) {
  const ids = accounts.filter((account) => account.provider === provider).map(({ connectionId }) => connectionId);
  // A network with only some accounts ticked counts as not ticked, so with 1 of 3 ticked the next
  // press ticks all three and only the one after it clears them.
  const allTicked = ids.every((id) => ticked.value.includes(id));
  function toggle() {
    tick(ticked, ids, !allTicked);
    const what = lang(
      counted(ids.length, `${provider} account`),
      `akaunti ${ids.length} za ${providerLabel(provider)}`,
    );
    // `allTicked` still holds the state from before the press, hence "Deselected" when it is true.
    // The number covers all accounts of the network, also those that were ticked already.
    toast((allTicked ? lang('Deselected ', 'Umeondoa ') : lang('Selected ', 'Umechagua ')) + what, 'info');
  }
  return (
    <ProviderChip provider={provider} pressed={allTicked} onClick={toggle}>
      {providerLabel(provider)}
    </ProviderChip>
  );
}

function Profiles({ accounts, ticked }: ChannelListProps) {
  const search = useSignal('');
  const isUnfolded = useSignal(false);
  // Blank input becomes the empty string, which every text includes, so all accounts match when
  // nothing is searched for.
  const wanted = search.value.trim().toLowerCase();
  // The provider is part of the searched text, so typing a network's name finds its accounts
  // whatever they are called.
  const matching = accounts.filter((account) =>
    `${connectionName(account)} ${account.provider}`.toLowerCase().includes(wanted),
  );
  // A search lifts the fold, as a match beyond the tenth would otherwise stay hidden. With 14
  // accounts and no search, 10 are shown with the link to view more; at 10 or fewer the link is
  // left out.
  return (
    <Stack id="smPublishChannelsWrap" gap="small" align="start">
      <SearchBox value={search.value} onInput={(text) => (search.value = text)} />
      {matching.slice(0, wanted || isUnfolded.value ? undefined : FOLD).map((account) => (
        <CheckboxField
          key={account.connectionId}
          label={profileLabel(account)}
          value={ticked.value.includes(account.connectionId)}
          onChange={(on) => tick(ticked, [account.connectionId], on)}
        />
      ))}
      {!wanted && accounts.length > FOLD && (
        <Button variant="link" onClick={() => (isUnfolded.value = !isUnfolded.value)}>
          {isUnfolded.value ? lang('View less', 'Ona chache') : lang('View more', 'Ona zaidi')}
        </Button>
      )}
    </Stack>
  );
}

export function ChannelList({ accounts, ticked }: ChannelListProps) {
  const isOpen = useSignal(false);
  // Ids without an account in the present list are passed over, so the count never exceeds the
  // number of accounts.
  const chosen = accounts.filter(({ connectionId }) => ticked.value.includes(connectionId));
  const count = `${chosen.length}/${accounts.length}`;

  async function pickGroup() {
    const group = await chooseChannelGroup(accounts);
    // The dialog was closed without a choice; the ticks stay as they are.
    if (!group) return;
    const { name, connectionIds } = group;
    // A group replaces the earlier ticks and does not add to them. Sharing its array is harmless,
    // since `tick` builds a new one.
    ticked.value = connectionIds;
    toast(
      lang(
        `Selected group: ${name} (${counted(connectionIds.length, 'channel')})`,
        `Umechagua kundi: ${name} (akaunti ${connectionIds.length})`,
      ),
      'info',
    );
  }

  if (accounts.length === 0)
    return <Notice>{lang('No connected profiles yet.', 'Bado hakuna akaunti iliyounganishwa.')}</Notice>;
  return (
    <Stack gap="small">
      <Row>
        {providersOf(accounts).map((provider) => (
          <ProviderToggle provider={provider} accounts={accounts} ticked={ticked} />
        ))}
      </Row>
      <Row>
        <Button
          id="smPublishChannelsToggle"
          size="small"
          aria-expanded={isOpen.value}
          onClick={() => (isOpen.value = !isOpen.value)}
        >
          {isOpen.value
            ? lang('Hide Profiles', 'Ficha Akaunti')
            : lang(`Show Profiles (${count})`, `Onyesha Akaunti (${count})`)}
        </Button>
        <Button size="small" icon={Users} onClick={() => void pickGroup()}>
          {lang('Channel groups', 'Makundi ya akaunti')}
        </Button>
      </Row>
      {!isOpen.value && chosen.length > 0 && <Text size="small">{chosen.map(profileLabel).join(', ')}</Text>}
      {isOpen.value && <Profiles accounts={accounts} ticked={ticked} />}
    </Stack>
  );
}
