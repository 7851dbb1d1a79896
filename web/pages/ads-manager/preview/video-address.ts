/** The https address after `u=` in a fragment, set to open on a picture; nothing for any other scheme. */
export function videoAddressIn(fragment: string): string | undefined {
  try {
    const address = new URL(decodeURIComponent(/(?:^#?|&)u=([^&]*)/.exec(fragment)?.[1] ?? ''));
    if (address.protocol !== 'https:') return undefined;
    address.hash ||= 't=0.1';
    return address.href;
  } catch {
    return undefined;
  }
}
