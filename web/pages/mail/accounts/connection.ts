/*
 * Changes which mailboxes are connected, which one opens first and which outside accounts remain.
 * Each exported function stores its change on the server first, brings the local account state up
 * to date, and then decides what the page shows. Choosing the next mailbox has to wait for the
 * stored change, because preferredMailbox reads the updated preferences. Failures end in the
 * banner, and the open mailbox is left as it is.
 */
import { mailboxKey, type MailPrefs, sameMailbox } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/requests/request.ts';
import { saveOnce } from '#core/saves/save.ts';
import { openMailbox } from '../inbox/inbox-state.ts';
import { loadInbox, showMailboxFolder } from '../inbox/load-inbox.ts';
import { setError, setNotice } from '../session/banner.ts';
import { isSessionError, loadAccount, mailCall } from '../session/mail-call.ts';
import { changeAccount } from '../session/mail-session.ts';
import { disconnectedMailboxes, isDefaultMailbox, preferredMailbox, savePrefs } from './mailboxes.ts';
import { ingestSeats } from './seats.ts';

/** Where the server's own request fails, the page stores the choice as a preference. */
async function storeConnection(email: string, isDisconnected: boolean): Promise<Result> {
  const result = await mailCall(isDisconnected ? 'POST /mail/mailboxes/stow' : 'POST /mail/mailboxes/resume', {
    body: { email },
  });
  // The listed keys are normalized, so the address is compared by its key too. Taking it out
  // before adding it again keeps it from being listed twice.
  const others = disconnectedMailboxes().filter((key) => key !== mailboxKey(email));
  const changes: MailPrefs = { disconnectedMailboxes: isDisconnected ? [...others, email] : others };
  // The default is cleared in the same save, so it does not keep naming a mailbox that is no
  // longer opened.
  if (isDisconnected && isDefaultMailbox(email)) changes.defaultMailbox = '';
  // A session error goes straight back to the caller. Other failures lead to the fallback, whose
  // result then counts as the outcome.
  if (!result.ok) return isSessionError(result) ? result : savePrefs(changes);

  const { prefs, seat } = result.data;
  if (seat) ingestSeats([seat]);
  // An answer without preferences cannot update the local copy, so the whole account is read
  // again.
  if (!prefs) return loadAccount();
  changeAccount({ prefs });
  return result;
}

/** A disconnected address stays listed, but is neither opened nor watched. Answers whether the change was stored. */
export async function setMailboxDisconnected(email: string, isDisconnected: boolean): Promise<boolean> {
  const result = await storeConnection(email, isDisconnected);
  if (!result.ok) {
    setError(result);
    return false;
  }
  setNotice(
    isDisconnected
      ? lang('Mailbox disconnected.', 'Sanduku limetenganishwa.')
      : lang('Mailbox reconnected.', 'Sanduku limeunganishwa tena.'),
  );
  // A reconnected mailbox that is already open is only reloaded. If the disconnected one is open,
  // or none is, the page moves to the preferred mailbox. Another open mailbox stays undisturbed.
  const isShown = sameMailbox(email, openMailbox.value);
  if (isShown && !isDisconnected) await loadInbox();
  else if (isShown || !openMailbox.value) await showMailboxFolder(preferredMailbox());
  return true;
}

export async function toggleDefaultMailbox(address: string): Promise<void> {
  // An empty string stands for having no default.
  const result = await savePrefs({ defaultMailbox: isDefaultMailbox(address) ? '' : address });
  if (!result.ok) setError(result);
}

export async function removeExternalAccount(email: string): Promise<void> {
  const removal = await saveOnce(() => mailCall('DELETE /mail/external-accounts', { query: { email } }));
  const result = removal.ok ? await loadAccount() : removal;
  if (!result.ok) return setError(result);
  if (sameMailbox(email, openMailbox.value)) {
    // preferredMailbox can fall back on the open mailbox. The removed address is therefore closed
    // first, and the next choice is worked out only after that.
    await showMailboxFolder('');
    await showMailboxFolder(preferredMailbox());
  }
  setNotice(lang('Account removed.', 'Akaunti imeondolewa.'));
}
