import { lang } from '#core/language.ts';
import {
  type Failure,
  isNetworkFailure,
  type RequestOptions,
  type Result,
  type Success,
} from '#core/requests/request.ts';
import { serverData } from '#core/requests/server-data.ts';
import { getAppProofHeaders } from '#core/surface/app-proof.ts';

const REQUEST_TIMEOUT_MS = 25_000;
const PROBE_TIMEOUT_MS = 6000;

/** Words that are chosen when shown, so that they follow a change of language. */
export type Words = () => string;

/** A refusal by the server, or, with `trouble`, why the request never got that far. */
type Unanswered = { ok: false; data: Failure['data']; trouble?: Words };

export const notInstalled = () =>
  lang(
    'OTP sign-in is available only in the installed app. Add Vexla to your home screen or Dock, then open it from there.',
    'Kuingia kwa msimbo kunapatikana kwenye programu iliyosakinishwa tu. Weka Vexla kwenye skrini ya mwanzo au Dock, kisha ifungue hapo.',
  );

const serverFault = (status: number) => () =>
  lang(
    `Vexla is having a problem on our side (error ${status}). Nothing is wrong with your phone or internet. Please try again in a minute.`,
    `Vexla ina tatizo upande wetu (hitilafu ${status}). Simu na intaneti yako hazina tatizo. Tafadhali jaribu tena baada ya dakika moja.`,
  );

const offline = () =>
  lang(
    'You appear to be offline. Connect to the internet and try again.',
    'Inaonekana huna mtandao. Unganisha intaneti kisha ujaribu tena.',
  );

const slowServer = () =>
  lang(
    'Your internet is working, but Vexla did not answer in time. This is on our side. Please try again in a moment.',
    'Intaneti yako inafanya kazi, lakini Vexla haikujibu kwa wakati. Tatizo liko upande wetu. Tafadhali jaribu tena baada ya muda mfupi.',
  );

const weakSignal = () =>
  lang(
    'Your phone could not reach Vexla. Your internet connection looks weak or unstable. Move to better signal or switch between Wi-Fi and mobile data, then try again.',
    'Simu yako haikuweza kuifikia Vexla. Mtandao wako unaonekana dhaifu au unakatika. Sogea penye mtandao mzuri au badilisha kati ya Wi-Fi na data ya simu, kisha ujaribu tena.',
  );

/** Any reply at all, even an error, shows that the way to the server is open. */
async function canReachVexla(): Promise<boolean> {
  const signal = AbortSignal.timeout(PROBE_TIMEOUT_MS);
  const options = { query: { _: Date.now() }, cache: 'no-store', signal } as const;
  const { status } = await serverData.call('GET /auth/health', options);
  return status !== 0;
}

/** Tells whose fault it is, so that nobody restarts a phone for a fault of ours. */
async function networkTrouble(): Promise<Words> {
  if (!navigator.onLine) return offline;
  return (await canReachVexla()) ? slowServer : weakSignal;
}

/** Sends one step of the sign-in with the proof of an installed app. A plain tab has none, and sends nothing. */
export async function sendWithProof<Reply>(
  send: (options: Pick<RequestOptions, 'headers' | 'signal'>) => Promise<Result<Reply>>,
): Promise<Success<Reply> | Unanswered> {
  const headers = await getAppProofHeaders().catch(() => undefined);
  if (!headers) return { ok: false, data: {}, trouble: headers === null ? notInstalled : await networkTrouble() };

  const result = await send({ headers, signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS) });
  if (result.ok) return result;
  if (result.status >= 500) return { ...result, trouble: serverFault(result.status) };
  return isNetworkFailure(result) && result.status < 400 ? { ...result, trouble: await networkTrouble() } : result;
}
