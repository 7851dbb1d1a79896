/*
 * Shows what a Meta connection can do and which Pages and Instagram accounts it manages. The
 * feature check runs for the whole connection or for one of its accounts, and each answer is held
 * per client under that pair. The identity list is an ordinary list request. In both panels a
 * click on an entry opens a drawer with its details and the raw record.
 */
import { useSignal } from '@preact/signals';
import { RefreshCw } from 'lucide-preact';
import { accountName, type MetaFeatureCheck, type MetaPage } from '#contract/ads-manager/account.ts';
import type { ReplyOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { accounts, adsData, perClient } from '../ads-data.ts';
import { ADS_WORDS } from '../frame/ads-words.ts';
import { DrawerSection, openInfoDrawer } from '../frame/info-drawer.tsx';

type Features = ReplyOf<'GET /ads-manager/meta/features'>;

const connectionLevel = () => lang('Connection-level', 'Muunganisho mzima');
const followersWord = () => lang('Followers', 'Wafuasi');
/**
 * Only an undefined count becomes a dash; a real 0 is formatted as a number, so "unknown" and
 * "none" stay apart.
 */
const figure = (count: number | undefined) => (count === undefined ? '—' : formatNumber(count));

/** A check asks Meta many questions, so its answer is kept until the member asks again. */
const heldFeatures = perClient(() => new Map<string, Resource<Features>>());

/**
 * Gives the same resource for the same pair on every call. Without that, each render of the panel
 * would create a new one and the held answer would be lost.
 */
function featuresOf(connectionId: string, adAccountId: string): Resource<Features> {
  // An empty account id stands for the connection as a whole, so connection c1 has the key "c1|",
  // and its account a1 has "c1|a1". The two answers are held side by side.
  const key = `${connectionId}|${adAccountId}`;
  // For the whole connection the account is sent as undefined, not as an empty string.
  const query = { connectionId, adAccountId: adAccountId || undefined };
  const resource =
    heldFeatures().get(key) ?? createResource(() => adsData.call('GET /ads-manager/meta/features', { query }));
  heldFeatures().set(key, resource);
  return resource;
}

/**
 * A status other than ok, empty or skipped is shown as an error, so a new kind of status from the
 * server would appear in red until it gets its own case here.
 */
function featureBadge(status: string): BadgeLook {
  if (status === 'ok') return { label: lang('Works', 'Inafanya kazi'), tone: 'success' };
  if (status === 'empty') return { label: lang('Empty', 'Tupu') };
  return status === 'skipped'
    ? { label: lang('Skipped', 'Imerukwa'), tone: 'info' }
    : { label: lang('Error', 'Hitilafu'), tone: 'danger' };
}

/**
 * Takes the reply as well as the check, because the API version and the time belong to the whole
 * run. The detail shows the first filled value of message, permission hint and code. Without a
 * time the row gets no date and no EAT suffix.
 */
function openFeatureDrawer(check: MetaFeatureCheck, { apiVersion, generatedAt }: Features, adAccountId: string) {
  return openInfoDrawer(() => ({
    kind: lang('Meta feature check', 'Ukaguzi wa huduma za Meta'),
    title: check.label || check.key || lang('Feature', 'Huduma'),
    rows: [
      [WORDS.status(), featureBadge(check.status).label],
      [lang('Count', 'Idadi'), check.count],
      [ADS_WORDS.account(), adAccountId || connectionLevel()],
      [lang('API version', 'Toleo la API'), apiVersion],
      [lang('Generated', 'Imekaguliwa'), generatedAt && `${formatDateTime(generatedAt)} EAT`],
      [lang('Key', 'Ufunguo'), check.key],
    ],
    raw: check,
    children: (
      <DrawerSection title={lang('Platform detail', 'Maelezo ya jukwaa')}>
        {check.message || check.permissionHint || check.code}
      </DrawerSection>
    ),
  }));
}

export function MetaFeatures({ connectionId }: { connectionId: string }) {
  const chosen = useSignal('');
  // Only accounts of this connection are offered. Until the accounts have loaded the list is
  // empty, and the check for the whole connection can already be used.
  const own = (accounts().data ?? []).filter((account) => account.connectionId === connectionId);
  // Reading the signal here makes a new choice render the panel with the resource for that pair.
  // Going back to an earlier choice shows its held answer, and the button reloads only the pair
  // now chosen.
  const features = featuresOf(connectionId, chosen.value);
  const controls = (
    <Row wrap={false}>
      <FilterSelect
        label={ADS_WORDS.account()}
        value={chosen.value}
        onChange={(id) => (chosen.value = id)}
        options={[
          { value: '', label: connectionLevel() },
          ...own.map((account) => ({ value: account.adAccountId, label: accountName(account) })),
        ]}
      />
      <IconButton icon={RefreshCw} label={lang('Check again', 'Kagua tena')} onClick={() => features.reload()} />
    </Row>
  );
  return (
    <Card id="metaFeatures" title={lang('Feature check', 'Ukaguzi wa huduma')} actions={controls}>
      <Loaded resource={features}>
        {(reply) => (
          <ItemList>
            {reply.checks?.map((check) => {
              const { label, tone } = featureBadge(check.status);
              return (
                <Item
                  key={check.key}
                  title={check.label || check.key}
                  trailing={<Badge tone={tone}>{label}</Badge>}
                  onClick={() => openFeatureDrawer(check, reply, chosen.value)}
                />
              );
            })}
          </ItemList>
        )}
      </Loaded>
    </Card>
  );
}

/**
 * An Instagram account with an empty or missing username is shown by its id, still with the @ in
 * front.
 */
const instagramName = ({ instagram }: MetaPage) =>
  instagram
    ? `@${instagram.username || instagram.igUserId}`
    : lang('No Instagram account', 'Hakuna akaunti ya Instagram');

/**
 * Gives undefined for a Page without Instagram, so the column has no second line there. Singular
 * words are used for exactly 1: one follower and 12 posts read "1 follower · 12 posts". An unknown
 * count shows a dash with the plural.
 */
const instagramSize = ({ instagram }: MetaPage) =>
  instagram &&
  lang(
    `${figure(instagram.followersCount)} ${instagram.followersCount === 1 ? 'follower' : 'followers'} · ${figure(instagram.mediaCount)} ${instagram.mediaCount === 1 ? 'post' : 'posts'}`,
    `wafuasi ${figure(instagram.followersCount)} · machapisho ${figure(instagram.mediaCount)}`,
  );

/**
 * Followers come from followersCount, or from fanCount if that is missing, which is the same order
 * as in the table, so both show the same figure. The Instagram figures become dashes when the Page
 * has no account.
 */
function openPageDrawer(page: MetaPage) {
  return openInfoDrawer(() => ({
    kind: lang('Meta identity', 'Utambulisho wa Meta'),
    title: page.name || page.id || lang('Page', 'Ukurasa'),
    rows: [
      [lang('Page ID', 'Namba ya ukurasa'), page.id ?? page.pageId],
      [WORDS.category(), page.category],
      [followersWord(), figure(page.followersCount ?? page.fanCount)],
      ['Instagram', instagramName(page)],
      [lang('IG followers', 'Wafuasi wa IG'), figure(page.instagram?.followersCount)],
      [lang('IG reach 7d', 'Waliofikiwa IG (siku 7)'), figure(page.instagram?.reach7d)],
    ],
    raw: page,
  }));
}

/**
 * The list is asked for with this connection's id, so each connection gets its own Pages. A row is
 * keyed by pageId, then by id.
 */
export function MetaIdentity({ connectionId }: { connectionId: string }) {
  return (
    <RecordList<MetaPage>
      id="metaIdentity"
      heading={lang('Pages and Instagram', 'Kurasa na Instagram')}
      source={adsData.useList('GET /ads-manager/meta/identity', 'pages?', { query: { connectionId } })}
      rowKey={({ pageId, id }) => pageId ?? id ?? ''}
      search={false}
      emptyAction={false}
      columns={[
        textColumn(lang('Page', 'Ukurasa'), ({ name }) => name, { strong: true, detail: ({ category }) => category }),
        numberColumn(followersWord(), ({ followersCount, fanCount }) => followersCount ?? fanCount),
        textColumn('Instagram', instagramName, { detail: instagramSize, phone: 'wide' }),
        numberColumn(lang('IG reach 7d', 'Waliofikiwa IG (siku 7)'), ({ instagram }) => instagram?.reach7d),
      ]}
      onRowClick={openPageDrawer}
      empty={lang('This sign-in manages no Pages.', 'Akaunti hii haisimamii ukurasa wowote.')}
    />
  );
}
