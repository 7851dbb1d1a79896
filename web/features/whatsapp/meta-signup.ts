import { deployment } from '#core/deployment.ts';

interface Authorisation {
  code?: string;
  accessToken?: string;
}

/** What the sign-up needs of Meta's web SDK. */
interface MetaSdk {
  init(options: object): void;
  login(onAnswer: (answer?: { authResponse?: Authorisation | null }) => void, options: object): void;
}

declare global {
  interface Window {
    FB?: MetaSdk;
    fbAsyncInit?: () => void;
  }
}

const SDK_ADDRESS = 'https://connect.facebook.net/en_US/sdk.js';

export const isSignupConfigured = () => Boolean(deployment.metaAppId && deployment.whatsappSignupConfigId);

let loading: Promise<MetaSdk | undefined> | undefined;

/** Resolves with nothing when the script cannot be fetched; the next call then tries again. */
export function loadMetaSdk(onLoading: () => void): Promise<MetaSdk | undefined> {
  if (window.FB) return Promise.resolve(window.FB);
  onLoading();
  loading ??= new Promise((resolve) => {
    window.fbAsyncInit = () => {
      window.FB?.init({ appId: deployment.metaAppId, autoLogAppEvents: true, xfbml: true, version: 'v22.0' });
      resolve(window.FB);
    };
    const script = Object.assign(document.createElement('script'), {
      id: 'facebook-jssdk',
      src: SDK_ADDRESS,
      async: true,
      defer: true,
      crossOrigin: 'anonymous',
    });
    script.addEventListener('error', () => {
      script.remove();
      loading = undefined;
      resolve(undefined);
    });
    document.head.append(script);
  });
  return loading;
}

/** Opens Meta's dialog for a number that is already in the WhatsApp Business app. Nothing means cancelled. */
export function askMeta(sdk: MetaSdk): Promise<Authorisation | undefined> {
  return new Promise((resolve) => {
    sdk.login((answer) => resolve(answer?.authResponse ?? undefined), {
      config_id: deployment.whatsappSignupConfigId,
      response_type: 'code',
      override_default_response_type: true,
      scope: 'whatsapp_business_management,whatsapp_business_messaging',
      extras: { setup: {}, featureType: 'whatsapp_business_app_onboarding', sessionInfoVersion: '3' },
    });
  });
}
