/*
 * Draws one downloadable platform as a link that fills itself in. The tile appears at once, looks
 * up its installer in an effect, and is drawn again with an address and facts, or as coming soon
 * when nothing was found. The web app skips the lookup and offers the browser's own installation
 * instead.
 */
import { ArrowDownToLine, type LucideIcon } from 'lucide-preact';
import { useEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { offerInstall } from '#shell/surface/install-offer.ts';
import { classNames } from '#ui/class-names.ts';
import { findInstaller } from './find-installer.ts';
import { installerFileName, type InstallerLink, visitorPlatform } from './installer-links.ts';

export interface Offer {
  /** An operating system, `pwa`, or a product and its system, as `pos-android`. */
  platform: string;
  /** The kind of installer to try first. */
  surface?: string;
  title: string;
  caption: string;
  icon: LucideIcon;
}

function useInstaller({ platform, surface }: Offer) {
  // Three states in one value: a search under way, a search that found nothing, and the link
  // itself. The web app stays on 'looking' for good, so the busy mark has to leave it out.
  const [installer, setInstaller] = useState<InstallerLink | 'looking' | 'none'>('looking');
  useEffect(() => {
    // There is no catch because findInstaller turns its failures into undefined, which becomes
    // 'none' here.
    if (platform !== 'pwa') void findInstaller(platform, surface).then((link) => setInstaller(link ?? 'none'));
  }, [platform, surface]);
  return installer;
}

export function DownloadTile(offer: Offer) {
  const { platform, surface, title, caption, icon: Icon } = offer;
  const installer = useInstaller(offer);
  const isWebApp = platform === 'pwa';
  const isPending = installer === 'none';
  const link = typeof installer === 'object' ? installer : undefined;
  // Joined to the caption below: "64-bit" with the facts "v2.1" and "5.2 MB" reads "64-bit · v2.1
  // · 5.2 MB".
  const facts = isPending ? [lang('Coming soon', 'Inakuja hivi karibuni')] : (link?.facts ?? []);
  // visitorPlatform gives a bare system such as 'android', so a product's tile such as
  // 'pos-android' is not recommended even on an Android phone.
  const recommendation =
    platform === visitorPlatform(navigator.userAgent)
      ? lang('Recommended for your current device', 'Inapendekezwa kwa kifaa chako')
      : undefined;

  return (
    <a
      class={classNames('dl-tile', isPending && 'dl-tile-pending', recommendation && 'dl-tile-recommended')}
      data-platform={platform}
      data-surface={surface}
      href={isWebApp ? '#install' : link?.address}
      onClick={isWebApp ? () => void offerInstall() : undefined}
      download={link && installerFileName(link.address)}
      rel="noopener"
      role="link"
      title={recommendation}
      aria-disabled={isPending || undefined}
      aria-busy={!isWebApp && installer === 'looking'}
    >
      <Icon class="dl-tile-icon" size={22} aria-hidden="true" />
      <span class="dl-tile-words">
        <strong>{title}</strong>
        <span class="dl-tile-meta">{[caption, ...facts].join(' · ')}</span>
      </span>
      {(link || isWebApp) && <ArrowDownToLine class="dl-tile-arrow" size={18} aria-hidden="true" />}
    </a>
  );
}
