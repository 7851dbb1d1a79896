import { deployment } from '#core/deployment.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';

/** The careers site as outsiders reach it. The desktop shell's own origin means nothing to them. */
export function careersSite(): string {
  return deployment.careersSiteUrl || `${publicOrigin()}/careers`;
}

/** A job's page, relative to the board. */
export function jobPage(slug = ''): string {
  return `job.html?slug=${encodeURIComponent(slug)}`;
}

export const publicJobLink = (slug: string) => `${careersSite()}/${jobPage(slug)}`;
