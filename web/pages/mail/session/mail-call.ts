import type { Address, ReplyOf } from '#contract/requests.ts';
import { type AnyInput, createSender, type Inputs } from '#core/requests/call.ts';
import type { Failure, Result } from '#core/requests/request.ts';
import { mergeProfiles } from './known-profiles.ts';
import { endMailSession, isInApp, mailToken, me, sessionGeneration } from './mail-session.ts';

const OF_EARLIER_SESSION = 'session_replaced';
const SESSION_ERRORS = new Set(['unauthorized', 'session_expired', OF_EARLIER_SESSION]);

export const errorCode = ({ data }: Failure) => data.error ?? 'request_failed';

/** The code, which the page has words for; but the server alone knows how long somebody has to wait. */
export const shownReason = (failure: Failure) =>
  (errorCode(failure) === 'too_many_requests' && failure.data.message) || errorCode(failure);

/** The session is gone, which the page has dealt with: the caller only stays out of the way. */
export const isSessionError = (failure: Failure) => SESSION_ERRORS.has(errorCode(failure));

export const isRateLimited = (failure: Failure) =>
  failure.status === 429 || ['rate_limited', 'rate_limit_exceeded'].includes(errorCode(failure));

/** A failure that the page found by itself, with a code as the server's have. */
export const failWith = (error: string): Failure => ({ ok: false, status: 400, data: { error } });

const send = createSender({
  headers() {
    const token = mailToken.peek();
    return { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) };
  },
});

/** Sends one request to the mail service. What arrives after its session has ended is a failure, whatever it holds. */
export function mailCall<At extends Address>(
  address: At,
  ...input: Inputs<At, { fields: never; alwaysInQuery: false }>
): Promise<Result<ReplyOf<At>>>;
export async function mailCall(address: string, input?: AnyInput): Promise<Result> {
  const generation = sessionGeneration();
  const result = await send(address, { ...input, mayBeEmpty: true });
  if (generation !== sessionGeneration()) return failWith(OF_EARLIER_SESSION);
  if (!result.ok && isSessionError(result) && isInApp.peek()) endMailSession('expired');
  return result;
}

export async function loadAccount() {
  const result = await mailCall('GET /mail/me');
  if (result.ok && !result.data.user) return failWith('request_failed');
  if (result.ok) me.value = { ...result.data, profiles: mergeProfiles(me.peek()?.profiles, result.data.profiles) };
  return result;
}
