/*
 * Describes the tabs, with their icons, labels and who may see them, and arranges them into groups
 * for the rail. Both the check and the groups ask the hosting state at each call, so the answer
 * can change during a session.
 */
import { House, type LucideIcon, Mail, Server, Settings, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { isOrgAdmin, showHosting } from '../services/hosting.ts';
import type { Tab } from './view-state.ts';

interface MailPage {
  icon: LucideIcon;
  /**
   * A function, so that the language is looked up when the label is drawn and not when the module
   * loads.
   */
  label: () => string;
  /** Everyone sees a page without it. */
  visible?: () => boolean;
}

/**
 * Typed by `Tab`, so a new tab does not compile until it has an entry here. Accounts are hidden
 * only from an administrator without hosting.
 */
export const PAGES: Record<Tab, MailPage> = {
  email: { icon: Mail, label: () => lang('Mail', 'Barua') },
  dashboard: { icon: House, label: () => lang('Home', 'Mwanzo') },
  accounts: { icon: Users, label: () => lang('Accounts', 'Akaunti'), visible: () => !isOrgAdmin() || showHosting() },
  services: { icon: Server, label: () => lang('Services', 'Huduma'), visible: showHosting },
  settings: { icon: Settings, label: WORDS.settings },
};

export const isPageAllowed = (page: Tab) => PAGES[page].visible?.() ?? true;

/** The rail's groups of pages. The folders are a group of their own, so Mail is not among them. */
export function navModel(): { label: string; pages: Tab[] }[] {
  const general = lang('General', 'Jumla');
  const account = { label: WORDS.account(), pages: ['settings' as const] };
  // Without hosting, the filter leaves an administrator only the dashboard, and anyone else the
  // accounts as well.
  if (!showHosting())
    return [{ label: general, pages: (['dashboard', 'accounts'] as const).filter(isPageAllowed) }, account];
  return [
    { label: general, pages: ['dashboard'] },
    { label: lang('Hosting', 'Hosting'), pages: ['accounts', 'services'] },
    account,
  ];
}
