/** The 3D tile service. Pages reach it only through the server's relay, which accepts no other host. */
export const GROUND_SERVICE_URL = 'https://tile.googleapis.com';
export const EMBEDDED_MAP_URL = 'https://www.openstreetmap.org';
export const WEB_MAP_URL = 'https://www.google.com/maps';
export const WEB_GLOBE_URL = 'https://earth.google.com/web/search';

/** What differs from one deployment to the next. Read from the environment when the pages are built. */
export interface Deployment {
  /** Domains whose addresses, sub-hosts included, are sent the session's headers. */
  ownHosts: string[];
  /** The last address that the offline overlay probes; empty for the server that served the page. */
  publicWebUrl: string;
  releaseFeedUrl: string;
  releaseStreamUrl: string;
  /** The separate app in which sales are rung up; empty leaves it out of the launcher. */
  posAppUrl: string;
  /** The folder that holds the job board; empty for `/careers` on the server that served the page. */
  careersSiteUrl: string;
  /** Each law firm's shop has a sub-host of it; empty links to the shop by the firm's id. */
  legalShopDomain: string;
  privacyNoticeUrl: string;
  privacyEmail: string;
  /** The upload page of a free service that removes a picture's background. */
  backgroundRemovalUrl: string;
  /** Where a file too large for a letter can be uploaded instead; empty offers none. */
  driveUploadUrl: string;
  /** In international form, digits only. */
  privacyWhatsApp: string;
  /** The operator's own company, which alone sees the owner-only apps. */
  operatorTenantId: string;
  /** The domain that a company's SPF record must include, and the sender of a company without a domain. */
  mailSpfDomain: string;
  noReplyAddress: string;
  /** Where Mail's Android app learns its latest version, and its installer where nothing else names one. */
  mailVersionHintUrl: string;
  mailInstallerUrl: string;
  /** The domain of the address that a company is linked under when its hosting client has none. */
  hostingFallbackDomain: string;
  /** Google's People interface; by default the local server's sandbox of it. */
  googlePeopleUrl: string;
  /** Street tiles, with `{z}`, `{x}` and `{y}`; empty draws the map on a sandbox grid. */
  mapTileUrl: string;
  /** The same for the satellite picture under a farm. */
  satelliteTileUrl: string;
  /** How the land registry's certificate numbers begin, such as 14MVR; empty takes any of that form. */
  landRegistryPrefix: string;
  /** WhatsApp's embedded sign-up needs both. */
  metaAppId: string;
  whatsappSignupConfigId: string;
  /** Where uploaded media are served, ending in `/media/`; empty for the server that served the page. */
  publicMediaUrl: string;
  xDeveloperConsoleUrl: string;
  tikTokBrandedPolicyUrl: string;
  tikTokMusicPolicyUrl: string;
  /** The hosts whose ad preview frame the ads manager shows. */
  metaPreviewHosts: string[];
  /** Each online store's default host is its slug under this domain. */
  storefrontDomain: string;
  /** What a store's own domain points at: a subdomain names the host, a root domain the IPv4 address. */
  storefrontHost: string;
  storefrontAddress: string;
  adsTagId: string;
  adsSignUpLabel: string;
  adsWhatsAppLabel: string;
}

type Environment = Record<string, string | undefined>;

export function readDeployment(environment: Environment): Deployment {
  const text = (name: string) => environment[name]?.trim() ?? '';

  function address(name: string): string {
    const value = text(name);
    if (value && !/^https?:\/\/\S+$/.test(value))
      throw new Error(`${name} must be an http(s) address, not "${value}".`);
    return value;
  }

  return {
    ownHosts: text('VEXLA_OWN_HOSTS')
      .toLowerCase()
      .split(/[\s,]+/)
      .filter(Boolean),
    publicWebUrl: address('VEXLA_PUBLIC_WEB_URL'),
    releaseFeedUrl: address('VEXLA_RELEASE_FEED_URL'),
    releaseStreamUrl: address('VEXLA_RELEASE_STREAM_URL'),
    posAppUrl: address('VEXLA_POS_APP_URL'),
    backgroundRemovalUrl: address('VEXLA_BG_REMOVAL_URL') || 'https://www.remove.bg/upload',
    driveUploadUrl: address('VEXLA_DRIVE_UPLOAD_URL'),
    careersSiteUrl: address('VEXLA_CAREERS_SITE_URL').replace(/\/$/, ''),
    legalShopDomain: text('VEXLA_LEGAL_SHOP_DOMAIN').toLowerCase(),
    privacyNoticeUrl: address('VEXLA_PRIVACY_NOTICE_URL') || '/consent/',
    privacyEmail: text('VEXLA_PRIVACY_EMAIL'),
    privacyWhatsApp: text('VEXLA_PRIVACY_WHATSAPP').replaceAll(/\D/g, ''),
    operatorTenantId: text('VEXLA_OPERATOR_TENANT_ID'),
    mailSpfDomain: text('VEXLA_MAIL_SPF_DOMAIN') || 'spf.example.com',
    noReplyAddress: text('VEXLA_NO_REPLY_ADDRESS') || 'no-reply@example.com',
    mailVersionHintUrl: address('VEXLA_MAIL_VERSION_HINT_URL') || '/mail/shell-version.json',
    mailInstallerUrl: address('VEXLA_MAIL_INSTALLER_URL'),
    hostingFallbackDomain: text('VEXLA_HOSTING_FALLBACK_DOMAIN') || 'tenants.example.com',
    googlePeopleUrl: address('VEXLA_GOOGLE_PEOPLE_URL').replace(/\/$/, '') || '/api/sandbox/google-people',
    mapTileUrl: address('VEXLA_MAP_TILE_URL'),
    satelliteTileUrl: address('VEXLA_SATELLITE_TILE_URL'),
    landRegistryPrefix: text('VEXLA_LAND_REGISTRY_PREFIX'),
    metaAppId: text('VEXLA_META_APP_ID'),
    whatsappSignupConfigId: text('VEXLA_WHATSAPP_SIGNUP_CONFIG_ID'),
    publicMediaUrl: address('VEXLA_PUBLIC_MEDIA_URL'),
    xDeveloperConsoleUrl: address('VEXLA_X_CONSOLE_URL') || 'https://developer.x.com',
    tikTokBrandedPolicyUrl:
      address('VEXLA_TIKTOK_BRANDED_POLICY_URL') || 'https://www.tiktok.com/legal/page/global/bc-policy/en',
    tikTokMusicPolicyUrl:
      address('VEXLA_TIKTOK_MUSIC_POLICY_URL') ||
      'https://www.tiktok.com/legal/page/global/music-usage-confirmation/en',
    metaPreviewHosts: (text('VEXLA_META_PREVIEW_HOSTS') || 'www.facebook.com business.facebook.com').split(/[\s,]+/),
    storefrontDomain: text('VEXLA_STOREFRONT_DOMAIN') || 'shops.example.com',
    storefrontHost: text('VEXLA_STOREFRONT_HOST') || 'storefront.example.com',
    storefrontAddress: text('VEXLA_STOREFRONT_ADDRESS') || '203.0.113.10',
    adsTagId: text('VEXLA_ADS_TAG_ID'),
    adsSignUpLabel: text('VEXLA_ADS_SIGN_UP_LABEL'),
    adsWhatsAppLabel: text('VEXLA_ADS_WHATSAPP_LABEL'),
  };
}
