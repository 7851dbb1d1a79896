/*
 * Declares the settings section and the child tabs inside it for the shell's navigation. The child
 * ids double as the keys by which the settings screen picks a pane.
 */
import { Bell, ClipboardList, Compass, Plug, Scale, Settings, Users } from 'lucide-preact';
import { lang } from '#core/language.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { WORDS } from '#ui/common-words.ts';

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'settings',
      label: WORDS.settings,
      icon: Settings,
      // The settings screen imports this list for its tabs, so loading it dynamically also avoids
      // a static import cycle.
      view: () => import('./settings-screen.tsx'),
      opensFirst: true,
      children: [
        { id: 'settings:firm', label: () => lang('Firm', 'Kampuni'), icon: Scale },
        { id: 'settings:notifications', label: () => lang('Notifications', 'Arifa'), icon: Bell },
        { id: 'settings:integrations', label: () => lang('Integrations', 'Miunganisho'), icon: Plug },
        { id: 'settings:scope', label: () => lang('Practice scope', 'Upeo'), icon: Compass },
        { id: 'settings:roles', label: () => lang('Roles', 'Majukumu'), icon: Users },
        { id: 'settings:services', label: () => lang('Service types', 'Aina za huduma'), icon: ClipboardList },
      ],
    },
  ],
};
