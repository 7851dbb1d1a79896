import { Gift, Send, ShoppingCart, Upload, UserPlus } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { actor } from '#core/session/session-store.ts';
import { buySms, buySmsLabel } from '#features/events-sms.ts';
import type { PageAction } from '#shell/page-declaration.ts';
import { changeDraft, type Draft } from './compose/draft.ts';
import { BULK_WORDS } from './words.ts';

export const canUseAssistant = () => Boolean(actor.value?.tenantId || actor.value?.userId);

/** Opens the send sheet on the message in progress, with these changes. */
export async function openCompose(changes: Partial<Draft> = {}): Promise<void> {
  changeDraft(changes);
  (await import('./compose/send-sheet.tsx')).openSend();
}

export const openGoogle = async () => (await import('./contacts/google-import.tsx')).openGoogleImport();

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
