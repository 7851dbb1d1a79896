/*
 * Redirects to the customer portal, keeping the query and hash.
 */
import { CUSTOMER_PORTAL } from '#contract/accounting/portal-link.ts';

// Replacing leaves this address out of the history, so Back does not return to the redirect.
location.replace(CUSTOMER_PORTAL + location.search + location.hash);
