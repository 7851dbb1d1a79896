/*
 * Finds the mail servers for an address and keeps a short status text for the form to show. A
 * running number ties each request to its turn, so a late answer to an older one changes nothing.
 */
import { useSignal } from '@preact/signals';
import { useRef } from 'preact/hooks';
import type { MailDiscovery } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import type { Tone } from '#ui/theme/tone.ts';

interface LookupState {
  tone: Tone;
  text: string;
  detail?: string | undefined;
}

/**
 * An answer in which no server was reachable is still a successful request. It gets its own text
 * and keeps the `detail`, which a failed request does not have.
 */
function stateOf(result: Result<MailDiscovery>): LookupState {
  if (!result.ok)
    return {
      tone: 'warning',
      text: lang('(lookup failed — enter the servers yourself)', '(imeshindwa kutafuta — weka seva mwenyewe)'),
    };
  const { reachable, smtpHost, detail } = result.data;
  if (reachable) return { tone: 'success', text: lang(`(found ${smtpHost})`, `(imepatikana ${smtpHost})`), detail };
  const text = lang(
    '(no server answered — enter the hosts from your email provider)',
    '(hakuna seva iliyojibu — weka seva ulizopewa na mtoa huduma wako)',
  );
  return { tone: 'warning', text, detail };
}

/** Looks up the servers of a mailbox address. Only the answer to the latest lookup counts. */
export function useMailLookup(onFound: (found: MailDiscovery) => void) {
  const state = useSignal<LookupState>();
  const latest = useRef(0);

  function forget(): void {
    // Moving the number on makes a lookup in progress stale, though its request still runs to the
    // end.
    latest.current += 1;
    state.value = undefined;
  }

  async function lookUp(address: string): Promise<void> {
    const email = address.trim();
    if (email.indexOf('@') < 1) return;
    const turn = ++latest.current;
    state.value = {
      tone: 'neutral',
      text: lang('(looking up incoming and outgoing servers…)', '(inatafuta seva za kupokea na kutuma…)'),
    };
    const result = await companyData.call('POST /notification-settings/email/discover', {
      bare: true,
      body: { email },
    });
    // If lookup 1 answers after lookup 2 has started, its turn is 1 while `latest` is 2, and it is
    // dropped.
    if (turn !== latest.current) return;
    state.value = stateOf(result);
    if (result.ok) onFound(result.data);
  }

  return { state: state.value, lookUp, forget };
}
