/*
 * Offers the role and scope dialog as a navigation action and as a standalone menu entry, both
 * from one definition. The dialog's code is imported on first run.
 */
import { UserCog } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { roleView } from '../access.ts';
import { canManageRoles } from '../roles/role-view.ts';

const roles = {
  label: () => lang('Role & Scope', 'Majukumu na Upeo'),
  icon: UserCog,
  linkable: true,
  visible: () => canManageRoles(roleView.value),
  run: async () => void (await import('./role-scope-dialog.tsx')).openRoleScopeModal(),
};

/**
 * Yields false, not an entry, when the role may not manage roles.
 */
export const roleScopeAction = () => roles.visible() && { label: roles.label(), icon: roles.icon, run: roles.run };

export const navigation: FolderNavigation = { actions: { roles } };
