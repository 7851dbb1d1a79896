/*
 * Lists what can be downloaded: the business app for several systems, then the other apps in
 * sections of their own. Plain offer records are built while the page is drawn and handed to
 * DownloadTile, which finds the installer for each. An offer's platform text is both the key of
 * its tile and the key of the lookup, so it must match what the lookup knows.
 */
import { Globe, Laptop, Monitor, Smartphone, SquareTerminal, TabletSmartphone } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { SiteFrame } from '#shell/public/site-frame.tsx';
import { DownloadTile, type Offer } from './download-tile.tsx';
import './downloads-page.css';

/**
 * Shared by the business app and the other apps. The surface matters to the release check, which
 * knows 'win' but not 'pos-win'; for a product's platform the lookup goes straight to the mirror.
 */
const windows = (platform: string): Offer => ({
  platform,
  surface: 'exe',
  title: 'Windows',
  caption: lang('64-bit', 'Biti 64'),
  icon: Monitor,
});

const android = (platform: string): Offer => ({
  platform,
  surface: 'apk',
  title: 'Android',
  caption: lang('APK file', 'Faili la APK'),
  icon: Smartphone,
});

/**
 * A function, so that the titles and captions are read in the language of the moment. The offers
 * without a surface leave the choice to the lookup's own order of kinds, which for 'mac' is the
 * disk image before the zip.
 */
const businessOffers = (): Offer[] => [
  windows('win'),
  { platform: 'mac', title: 'macOS', caption: lang('Disk image', 'Faili la DMG'), icon: Laptop },
  { platform: 'linux', title: 'Linux', caption: 'AppImage', icon: SquareTerminal },
  android('android'),
  { platform: 'ios', title: lang('iPhone and iPad', 'iPhone na iPad'), caption: 'App Store', icon: TabletSmartphone },
  {
    platform: 'pwa',
    title: lang('Web app', 'Programu ya wavuti'),
    caption: lang('Install from this browser', 'Sakinisha kutoka kivinjari hiki'),
    icon: Globe,
  },
];

/**
 * The id becomes the section's id in the page, and so the part after # in a link: the POS download
 * page points to /downloads/#pos. Changing an id breaks such links.
 */
const otherApps = () => [
  {
    id: 'pos',
    name: 'Vexla POS',
    summary: lang('Sell at the counter and print receipts.', 'Uza dukani na uchapishe risiti.'),
    offers: [android('pos-android'), windows('pos-win')],
  },
  {
    id: 'mail',
    name: 'Vexla Mail',
    summary: lang('Your company’s e-mail, with alerts.', 'Barua pepe za kampuni yako, pamoja na arifa.'),
    offers: [android('mail-android'), windows('mail-win')],
  },
  {
    id: 'portal',
    name: 'Vexla Portal',
    summary: lang('For your customers, to see and pay invoices.', 'Kwa wateja wako, kuona na kulipa ankara.'),
    offers: [android('portal-android')],
  },
  {
    id: 'solvane',
    name: 'Vexla Events',
    summary: lang('Guests, pledges and entrance cards.', 'Wageni, ahadi za michango na kadi za kuingilia.'),
    offers: [android('solvane-android')],
  },
];

/**
 * The effect scrolls once, after the first drawing, when the sections exist. Without a # part the
 * id is empty, no element is found and the page stays at the top.
 */
export function DownloadsPage() {
  // The browser looked for the linked app before the page was drawn.
  useEffect(() => document.getElementById(location.hash.slice(1))?.scrollIntoView(), []);

  return (
    <SiteFrame
      title={lang('Get Vexla Business', 'Pata Vexla Business')}
      description={lang('One account on your computer and your phone.', 'Akaunti moja kwenye kompyuta na simu yako.')}
    >
      <div class="downloads-tiles">
        {businessOffers().map((offer) => (
          <DownloadTile key={offer.platform} {...offer} />
        ))}
      </div>

      <h2 class="downloads-more">{lang('More apps', 'Programu zaidi')}</h2>
      {otherApps().map(({ id, name, summary, offers }) => (
        <section key={id} id={id} class="downloads-tiles downloads-app">
          <div>
            <h3>{name}</h3>
            <p>{summary}</p>
          </div>
          {offers.map((offer) => (
            <DownloadTile key={offer.platform} {...offer} />
          ))}
        </section>
      ))}
    </SiteFrame>
  );
}
