/*
 * Collects the actions that the SMS page offers from its header, its phone home and its dashboard.
 * Most of them load their dialog when run, which keeps the forms out of the first load. Opening
 * the compose sheet is the involved one, as it must reconcile a requested audience with a draft
 * already in progress.
 */
import { Gift, Send, ShoppingCart, Upload, UserPlus } from 'lucide-preact';
import { isSame } from '#contract/same-value.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { actor } from '#core/session/session-store.ts';
import { buySms, buySmsLabel } from '#features/events-sms.ts';
import { askAboutUnsent } from '#features/unsent-message.tsx';
import type { PageAction } from '#shell/page-declaration.ts';
import { audienceOf, changeDraft, type Draft, draft, EMPTY_DRAFT, isEmptyAudience } from './compose/draft.ts';
import { BULK_WORDS } from './words.ts';

export const canUseAssistant = () => Boolean(actor.value?.tenantId || actor.value?.userId);

/** Opens the send sheet on the message in progress, with these changes. What was written for others is asked about. */
export async function openCompose(changes: Partial<Draft> = {}): Promise<void> {
  const inHand = audienceOf(draft.value);
  // All three must hold: some text, a chosen audience, and a different audience after the changes.
  // A text for one group asks when another group is requested, while opening without changes does
  // not, as the audience stays equal.
  const isForOthers =
    draft.value.body.trim() !== '' &&
    !isEmptyAudience(inHand) &&
    !isSame(inHand, audienceOf({ ...draft.value, ...changes }));
  const answer =
    isForOthers &&
    (await askAboutUnsent({
      question: lang(
        'Your SMS to others is not sent yet. Go on with it, or write a new one in its place?',
        'SMS yako kwa wengine bado haijatumwa. Uendelee nayo, au uandike mpya badala yake?',
      ),
      goOn: lang('Go on with it', 'Endelea nayo'),
      anew: lang('New SMS', 'SMS mpya'),
    }));
  // Undefined means the question was left without a choice, so the draft stays and no sheet opens.
  // When no question was needed the answer is false, which passes on to the changes.
  if (answer === undefined) return;
  // Emptying comes before the changes, or it would wipe the new audience. Going on with the old
  // message drops the changes instead.
  if (answer === 'anew') draft.value = EMPTY_DRAFT;
  if (answer !== 'go on') changeDraft(changes);
  (await import('./compose/send-sheet.tsx')).openSend();
}

export const openGoogle = async () => (await import('./contacts/google-import.tsx')).openGoogleImport();

/**
 * The order has meaning: the dashboard makes the first entry its main button. The phone home
 * refers to these by key.
 */
export const BULK_ACTIONS = {
  'go-compose': { label: BULK_WORDS.compose, icon: Send, linkable: true, run: () => openCompose() },
  import: {
    label: () => lang('Import a list', 'Pakia orodha'),
    icon: Upload,
    linkable: true,
    run: async () => (await import('./contacts/import-dialog.tsx')).openImport(),
  },
  'add-contact': {
    label: () => lang('Add contact', 'Ongeza anwani'),
    icon: UserPlus,
    linkable: true,
    run: async () => (await import('./contacts/contact-dialog.tsx')).contactForm(),
  },
  birthdays: { label: BULK_WORDS.birthdays, icon: Gift, run: () => showSection('settings') },
  buy: { label: buySmsLabel, icon: ShoppingCart, run: () => void buySms() },
} satisfies Record<string, PageAction>;
