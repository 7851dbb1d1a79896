/**
 * Finds the Swahili title and description of a shop document by its slug. `ke-demand-letter` loses
 * its prefix and finds `demand-letter`; a slug without an entry gives `undefined`, so the caller
 * needs a text to fall back on.
 */
const SWAHILI_DOCUMENTS: Partial<Record<string, { title: string; description: string }>> = {
  'tenancy-agreement': { title: 'Mkataba wa upangaji', description: 'Kwa kupangisha nyumba, fremu au ofisi.' },
  'demand-letter': { title: 'Barua ya madai', description: 'Dai deni lako rasmi kabla ya kwenda mahakamani.' },
  'power-of-attorney': { title: 'Hati ya uwakilishi', description: 'Mruhusu mtu atende kwa niaba yako.' },
};

/** A Kenyan or Rwandan variant reads as its base document. */
export const swahiliDocument = ({ slug = '' }: { slug?: string | undefined }) =>
  SWAHILI_DOCUMENTS[slug.replace(/^(ke|rw)-/, '')];
