import { type Failure, failureText, isNetworkFailure } from './request.ts';

/** Words for a failed request: the server's reason, else `refused`; `unreachable` when no reply came. */
export function failureWording(refused: string, unreachable?: string): (failure: Failure) => string {
  return (failure) => (unreachable && isNetworkFailure(failure) ? unreachable : failureText(failure, refused));
}
