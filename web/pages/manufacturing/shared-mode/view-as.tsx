/*
 * Lets a user see a manufacturing mode as one of its roles: a button opens the form for choosing,
 * and a banner names the viewed role and offers a way to leave it. Both read roles.viewed, so the
 * button's label and the banner change together.
 */
import { UserCog } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { ViewAsNotice } from '#features/role-scope/view-as.tsx';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { openFlow } from '../forms/open-flow.ts';
import type { ModeRoles } from './mode-roles.ts';

export const roleAndScope = () => lang('Role & Scope', 'Jukumu & Upeo');

/** Opens the mode's Role & Scope sheet, which is its form `flow`. */
export function RoleButton({ roles, flow }: { roles: ModeRoles; flow: string }) {
  if (!roles.mayViewAs()) return null;
  const label = roles.viewed.value ? roles.labelOf(roles.viewed.value) : roleAndScope();
  // Both layouts share these props and so open the same form. The phone's icon button takes the
  // label as a prop because it has no text inside.
  const look = { size: 'small', variant: 'secondary', icon: UserCog, onClick: () => openFlow(flow) } as const;
  return isPhoneLayout.value ? <IconButton {...look} label={label} /> : <Button {...look}>{label}</Button>;
}

interface BannerProps {
  roles: ModeRoles;
  describe: (role: string) => ComponentChildren;
  leaveLabel: string;
  leave: () => unknown;
}

export function ViewAsBanner({ roles, describe, leaveLabel, leave }: BannerProps) {
  if (!roles.viewed.value) return null;
  return (
    <ViewAsNotice leaveLabel={leaveLabel} leave={leave}>
      {describe(roles.labelOf(roles.viewed.value))}
    </ViewAsNotice>
  );
}
