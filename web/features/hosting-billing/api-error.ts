/*
 * Turns failures of the hosting billing system into sentences an operator can act on.
 * `humanizeApiError` chooses a raw text, strips the codes around it and replaces known refusals
 * with advice. `worded` does this for a pending request and puts the sentence in the failure's
 * `message`, leaving successes as they are.
 */
import { lang } from '#core/language.ts';
import { type Failure, failureText, type Result } from '#core/requests/request.ts';

function roleMissing(action: string): string {
  const place = 'WHMCS → System Settings → Manage API Credentials → API Roles.';
  return lang(
    `WHMCS API role is missing ${action}. Enable it in ${place}`,
    `Jukumu la API ya WHMCS halina ${action}. Iwashe kwenye ${place}`,
  );
}

/**
 * Text that is not JSON, or has no `message` string, comes back unchanged. For the JSON `null` it
 * is the destructuring that throws, and the same catch covers it.
 */
function messageIn(text: string): string {
  try {
    const { message } = JSON.parse(text);
    return typeof message === 'string' ? message : text;
  } catch {
    return text;
  }
}

/** A page of HTML in place of a reason, as a server's front end gives. The network is not to blame. */
const isErrorPage = ({ status, data }: Failure) => status >= 400 && data.error === 'unreadable_response';

/** The billing system's own sentence, without the codes that the server wraps it in. */
export function humanizeApiError(refusal: Failure, fallback?: string): string {
  // Emptying the data removes the error code, so the fallback sentence is used below.
  const failure = isErrorPage(refusal) ? { ...refusal, data: {} } : refusal;
  const { message, error = '' } = failure.data;
  if (error === 'migration_destination_not_configured')
    return lang(
      'Our hosting server is not set up yet — add its WHM token under Settings → Migrations.',
      'Seva yetu haijasanidiwa — weka tokeni ya WHM kwenye Mipangilio → Uhamishaji.',
    );
  // Coded errors stay raw, since the patterns below look for their prefixes.
  const isCoded = /^whmcs_api_|rate_limit_exceeded/.test(error);
  const raw =
    message ||
    (isCoded
      ? error
      : failureText(
          failure,
          fallback ?? lang(`Request failed (${failure.status})`, `Ombi limeshindwa (${failure.status})`),
        ));
  const role = /^whmcs_api_role_missing:(.+)/.exec(raw)?.[1];
  if (role) return roleMissing(role.trim());

  // `whmcs_api_http_error:GetClients:502:Bad gateway` becomes `502:Bad gateway` here, and the next
  // line cuts the three digits off. If nothing follows the prefix, the raw text is kept.
  const rest = /^whmcs_api(?:_http)?_error:[a-z]+:(.*)/is.exec(raw)?.[1]?.trim() || raw;
  const text = messageIn(rest.replace(/^\d{3}:/, '').trim());
  if (/invalid permissions|is not allowed/i.test(text))
    return roleMissing(/API action "(\w+)"/i.exec(text)?.[1] ?? lang('this action', 'kitendo hiki'));
  return /rate_limit_exceeded|too many (connector )?requests/i.test(text)
    ? lang(
        'This office IP is busy. Wait a few seconds and open the client again.',
        'IP ya ofisi hii ina maombi mengi. Subiri sekunde chache kisha fungua mteja tena.',
      )
    : text;
}

/** The same outcome, with a failure in the operator's words after `lead`. */
export async function worded<Data>(request: Promise<Result<Data>>, lead?: string): Promise<Result<Data>> {
  const result = await request;
  if (result.ok) return result;
  const reason = humanizeApiError(result);
  // If the code stayed, a second pass through `humanizeApiError` would see an error page again and
  // lose this sentence.
  const data = isErrorPage(result) ? {} : result.data;
  return { ...result, data: { ...data, message: lead ? `${lead}: ${reason}` : reason } };
}
