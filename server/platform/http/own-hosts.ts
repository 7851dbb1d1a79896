import { type Deployment, readDeployment } from '#contract/app/deployment.ts';
import { languageOf, say } from '../language.ts';
import { errorResponse } from './json-response.ts';

/** Browsers ask no name server for these, so no other site can pose as one of them. */
const LOOPBACK = /^((.+\.)?localhost|127(\.\d{1,3}){3}|\[::1\])$/;

/** The names at which a proxy may stand in front of this server. */
export function hostsOf({ ownHosts, publicWebUrl, legalShopDomain, storefrontDomain }: Deployment): string[] {
  return [...ownHosts, URL.parse(publicWebUrl)?.hostname ?? '', legalShopDomain, storefrontDomain].filter(Boolean);
}

/** A site whose name leads here for a moment would otherwise read a signed-in person's replies, or be named in a link. */
export function refuseForeignHost(request: Request, hosts: readonly string[]): Response | undefined {
  const { hostname } = new URL(request.url);
  if (LOOPBACK.test(hostname) || hosts.some((host) => hostname === host || hostname.endsWith(`.${host}`))) return;
  const words = say(
    [
      `This server does not answer as ${hostname}. VEXLA_OWN_HOSTS names its hosts.`,
      `Seva hii haijibu kwa jina la ${hostname}. VEXLA_OWN_HOSTS inataja majina yake.`,
    ],
    languageOf(request),
  );
  return errorResponse(421, 'unknown_host', words);
}

/** A link for a message: at the public address where one is set, else at the host that the request named. */
export function publicLink(path: string, { url }: Pick<Request, 'url'>): string {
  return new URL(path, readDeployment(process.env).publicWebUrl || url).href;
}
