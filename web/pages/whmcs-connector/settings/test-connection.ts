/*
 * Asks the server to test the WHMCS connection and words the outcome; the request carries no
 * settings from the page.
 */
import { lang } from '#core/language.ts';
import { act } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';

export function testConnection() {
  return act({
    request: () => connector.call('POST /whmcs-connector/connection/test'),
    failed: lang('WHMCS connection test failed', 'Imeshindwa kujaribu muunganisho wa WHMCS'),
    // A successful reply without a count is reported as 0 products.
    done: ({ productCount = 0 }) =>
      lang(
        `WHMCS connection test succeeded. Product count preview: ${productCount}`,
        `Jaribio limefaulu. Idadi ya bidhaa: ${productCount}`,
      ),
  });
}
