/*
 * Offers to install the app on this device, as a tile in the settings and as a function other
 * screens can call. Both look at the same install state, so a device that has the app gets a
 * message instead of an offer.
 */
import { MonitorDown } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { installKind } from '#core/web-app/install.ts';
import { offerInstall } from '#shell/surface/install-offer.ts';
import { Tile } from '#ui/display/card.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { vxAlert } from '#ui/overlay/questions.tsx';
import { updateProgress } from '../frame/desktop-updates.ts';

export function offerEventsInstall(): Promise<void> {
  if (installKind() !== 'installed') return offerInstall('solvane');
  return vxAlert(
    lang('Solvane is already installed on this device.', 'Solvane tayari imesakinishwa kwenye kifaa hiki.'),
  );
}

export function InstallCard() {
  const kind = installKind();
  // Comes before the checks on the install kind, because an installed app shows no tile but must
  // still show how its update is going.
  if (updateProgress.value) return <Notice>{updateProgress.value}</Notice>;
  if (kind === 'installed' || kind === 'unsupported') return null;
  // Installed and unsupported have returned above, so the four kinds listed here are the ones
  // left. A new kind needs its own wording here.
  const way = {
    'ios-share': 'Safari → Add to Home Screen',
    'mac-safari': 'Safari → Add to Dock',
    prompt: lang('Install from browser', 'Sakinisha kutoka kivinjari'),
    menu: lang('Install from browser menu', 'Sakinisha kutoka menyu ya kivinjari'),
  }[kind];
  return (
    <Tile
      icon={MonitorDown}
      title={lang('Install on this device', 'Sakinisha kwenye kifaa hiki')}
      description={way}
      onClick={offerEventsInstall}
    />
  );
}
