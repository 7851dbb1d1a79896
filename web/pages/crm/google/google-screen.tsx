/*
 * Draws the Google contacts tab in one of three states: connected, known to be unconnected, or not
 * yet known. View picks the state from googleConnected and hands over to Connected, which places
 * the sync and organise actions above the status line, the analysis and the list. Those actions go
 * through workAction, which reports into the shared status signal and uses running to lock the
 * others out until the work settles.
 */
import { signal } from '@preact/signals';
import { Globe, RefreshCw, Server, Sparkles, Unplug } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { connectGoogleToCrm, disconnectGoogle, googleConnected } from '#features/google-contacts/connection.ts';
import { syncGoogleContacts, syncGoogleOnServer } from '#features/google-contacts/sync.ts';
import { reportOn, StatusLine } from '#features/status-line.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { GoogleList } from './google-list.tsx';
import { googleContacts, status } from './google-state.ts';
import { AnalysisCard, organise } from './organise.tsx';

/**
 * Taken from the second parameter of reportOn, so the two cannot drift apart.
 */
type Work = Parameters<typeof reportOn>[1];

/** All work shares the status line, so only one piece runs at a time. */
const running = signal<Work>();

/**
 * Returns the label, disabled flag and run function that are spread into a screen action. Call it
 * while rendering, so that reading running redraws the buttons when work starts or ends.
 */
function workAction(work: Work, label: string, busyLabel: string) {
  async function run() {
    running.value = work;
    // The finally clears running after a rejection as well; without it one failed piece of work
    // would leave the buttons disabled.
    await reportOn(status, work).finally(() => (running.value = undefined));
  }
  // Work is recognised by function identity, so pass a function that stays the same between
  // renders. An inline arrow would be a new function each time and would not show its busy label.
  return { label: running.value === work ? busyLabel : label, disabled: running.value !== undefined, run };
}

/**
 * A function, so that the language is read at each render and not once at load.
 */
const title = () => lang('Google Contacts', 'Anwani za Google');

function Connected() {
  const count = googleContacts.data?.length ?? 0;
  // With no contacts loaded, the description and the organise action are false instead of showing
  // a zero or offering an analysis of nothing.
  return (
    <Screen
      id="tab-google-contacts"
      title={title()}
      badge={<Badge tone="success">{lang('Connected', 'Imeunganishwa')}</Badge>}
      description={count > 0 && CRM_WORDS.contacts(count)}
      mainAction={{
        icon: RefreshCw,
        ...workAction(syncGoogleContacts, lang('Sync', 'Sawazisha'), lang('Syncing...', 'Inasawazisha...')),
      }}
      moreActions={[
        count > 0 && {
          icon: Sparkles,
          ...workAction(organise, lang('AI Organize', 'Panga kwa AI'), lang('Analyzing...', 'Inachambua...')),
        },
        {
          icon: Server,
          ...workAction(
            syncGoogleOnServer,
            lang('Sync from Google (server)', 'Sawazisha kwenye seva'),
            lang('Syncing…', 'Inasawazisha…'),
          ),
        },
        { icon: Unplug, label: lang('Disconnect', 'Tenganisha'), run: disconnectGoogle },
      ]}
    >
      <StatusLine id="gc-sync-status" status={status} />
      <AnalysisCard />
      <GoogleList />
    </Screen>
  );
}

export function View() {
  useFresh(googleConnected);
  if (googleConnected.data) return <Connected />;
  // Compares with false because undefined means the answer is not in yet. The badge and the
  // connect button wait for a definite no, so a connected user is not offered them during loading.
  const isKnown = googleConnected.data === false;
  return (
    <Screen
      id="tab-google-contacts"
      title={title()}
      badge={isKnown && <Badge>{lang('Not Connected', 'Haijaunganishwa')}</Badge>}
      mainAction={
        isKnown && {
          label: lang('Connect Google', 'Unganisha Google'),
          icon: Globe,
          run: () => connectGoogleToCrm('/crm/#google-contacts'),
        }
      }
    >
      <Loaded resource={googleConnected}>
        {() => (
          <Card>
            <EmptyState
              icon={Globe}
              title={lang('Bring in your Google address book', 'Leta kitabu chako cha anwani cha Google')}
            >
              {lang(
                'Your contacts and labels are copied into the CRM. Nothing is changed at Google.',
                'Anwani na lebo zako hunakiliwa kwenye CRM. Hakuna kinachobadilishwa Google.',
              )}
            </EmptyState>
          </Card>
        )}
      </Loaded>
    </Screen>
  );
}
