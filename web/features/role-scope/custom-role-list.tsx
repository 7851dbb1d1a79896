/*
 * Lists custom roles with a button to edit and one to delete beside each, and words the question
 * that comes before a deletion. The list keeps no state and sends no requests: it draws the roles
 * it is given and hands the pressed one back through its callbacks.
 */
import { X } from 'lucide-preact';
import type { PageRole } from '#contract/auth/permissions.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Item, ShortList } from '#ui/display/item-list.tsx';
import { Row } from '#ui/screen/layout.tsx';

/** Asked before a role goes for good. */
export const roleRemoval = (name: string) => ({
  message: lang(
    `Delete the role “${name}”? Whoever holds it loses its screens.`,
    `Futa jukumu “${name}”? Waliopewa watapoteza skrini zake.`,
  ),
  danger: true,
});

interface CustomRoleListProps<Role> {
  roles: readonly Role[];
  nameOf: (role: Role) => string;
  /** What a role is given besides permissions and screens. */
  alsoGiven?: (role: Role) => string;
  edit: (role: Role) => unknown;
  /**
   * Called straight from the button, without a question. Whoever passes it has to ask first, for
   * which roleRemoval gives the wording.
   */
  remove: (role: Role) => unknown;
}

/**
 * A role counts as suspended only when `active` is exactly false, so one without the field carries
 * no badge. Missing permissions or tabs are counted as 0. ShortList gets the full number of roles
 * as its `most`, so the limit is never lower than the list is long.
 */
export function CustomRoleList<Role extends PageRole>(props: CustomRoleListProps<Role>) {
  const { roles, nameOf, alsoGiven, edit, remove } = props;
  return (
    <ShortList most={roles.length} empty={lang('No custom roles yet.', 'Bado hakuna majukumu maalum.')}>
      {roles.map((role) => (
        <Item
          key={role.key}
          title={
            <>
              {nameOf(role)}{' '}
              {role.active === false && <Badge tone="warning">{lang('Suspended', 'Limesimamishwa')}</Badge>}
            </>
          }
          detail={dotted(
            role.description,
            lang(`${role.permissions?.length ?? 0} permissions`, `ruhusa ${role.permissions?.length ?? 0}`),
            lang(`${role.tabs?.length ?? 0} screens`, `skrini ${role.tabs?.length ?? 0}`),
            alsoGiven?.(role),
          )}
          trailing={
            <Row gap="tight" wrap={false}>
              <Button size="small" onClick={() => edit(role)}>
                {WORDS.edit()}
              </Button>
              <IconButton
                size="small"
                icon={X}
                label={`${WORDS.delete()} ${nameOf(role)}`}
                onClick={() => remove(role)}
              />
            </Row>
          }
        />
      ))}
    </ShortList>
  );
}
