/*
 * Declares the dashboard section with the reads it wants first, and what the phone home shows for
 * it: figures loaded on demand and a rail of round buttons. The rail is a getter, so its buttons
 * follow the role view held at the time it is read. Calls to action pass through railButton, which
 * shortens their labels.
 */
import { LayoutDashboard } from 'lucide-preact';
import { capitalise } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';
import { roleView } from '../access.ts';
import { type CallToAction, homeCtas, PAGE_CALLS } from '../roles/calls-to-action.ts';
import { isSearching } from '../search/dashboard-search.ts';

/** The round button's plus stands for the verb: "New client" is "Client". */
function railButton({ form, label: [english, swahili] }: CallToAction) {
  // The leading verb goes first, then a trailing "jipya" or "mpya": "Weka miadi mpya" becomes
  // "Miadi".
  const short = (text: string, verb: RegExp) => capitalise(text.replace(verb, '').replace(/ (jipya|mpya)$/i, ''));
  const name = form === 'appointment' ? 'Booking' : short(english, /^(add|new|book|log|schedule|record) /i);
  return { action: form, label: () => lang(name, short(swahili, /^(ongeza|weka|rekodi|panga) /i)) };
}

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'dashboard',
      aliases: ['today'],
      label: WORDS.dashboard,
      icon: LayoutDashboard,
      view: () => import('./dashboard.tsx'),
      firstReads: [
        '/attorneys/matters?limit=200',
        '/attorneys/today',
        '/attorneys/clients',
        '/attorneys/activities',
        '/attorneys/task-links',
        '/attorneys/proceeding-types',
      ],
    },
  ],
  phoneHome: {
    section: 'dashboard',
    givesWay: () => isSearching.value,
    load: () => import('./home-figures.ts'),
    get rail() {
      // The Set drops a call that both lists share as the same object.
      const ctas = new Set([...homeCtas(roleView.value), ...Object.values(PAGE_CALLS)]);
      const roles = { action: 'roles', label: () => lang('Roles', 'Majukumu'), noPlus: true };
      return [...[...ctas].flatMap((cta) => (cta ? railButton(cta) : [])), roles];
    },
  },
};
