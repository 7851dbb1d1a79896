/*
 * Draws the link to the company settings and the sign-out button. The link appears only when
 * hasPage finds the settings page for this member, while signing out is offered regardless; the
 * click starts it and nothing here waits for the result.
 */
import { LogOut, Settings } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { moduleLink } from '#core/page-navigation.ts';
import { hasPage } from '../apps/member-apps.ts';
import { IconTile } from '../icon-tile.tsx';
import { signOut } from '../links/sign-out.ts';

/** The foot that the account menu and the company switcher share. */
export function AccountRows() {
  return (
    <div class="topbar-panel-part">
      {hasPage('/settings/') && (
        <a class="nav-item" href={moduleLink('settings')}>
          <IconTile icon={Settings} />
          {lang('Company Settings', 'Mipangilio ya Kampuni')}
        </a>
      )}
      <button type="button" class="nav-item" data-tone="danger" onClick={() => void signOut()}>
        <IconTile icon={LogOut} />
        {lang('Sign Out', 'Toka')}
      </button>
    </div>
  );
}
