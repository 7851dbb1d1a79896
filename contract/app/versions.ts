/** The three numbers of a version: `v3.4-beta+7` gives 3, 4 and 0. */
function versionNumbers(version: string): [major: number, minor: number, patch: number] {
  const [release = ''] = version.replace(/^v/, '').split(/[-+]/);
  const [major = 0, minor = 0, patch = 0] = release.split('.').map((part) => Number(/^\d*/.exec(part)?.[0]));
  return [major, minor, patch];
}

const isPrerelease = (version: string) => /^[^+]*-/.test(version);

/** As in semantic versioning, `1.2.3-ota.1` comes before `1.2.3`. Two prereleases of one version tie. */
export function isOlderVersion(version: string, other: string): boolean {
  const otherNumbers = versionNumbers(other);
  const difference = versionNumbers(version)
    .map((number, index) => number - (otherNumbers[index] ?? 0))
    .find((step) => step !== 0);
  return difference === undefined ? isPrerelease(version) && !isPrerelease(other) : difference < 0;
}

const lettersAndDigits = (text: string, longest: number) => text.replaceAll(/[^a-z\d]/gi, '').slice(0, longest);

/** Newer than its installer, unique to its publication, and still naming the installer: `0.2.48-ota.20261221T1805.abc+0.2.47`. */
export function formatOtaVersion(appVersion = '', sha = '', stamp = ''): string {
  const [major, minor, patch] = versionNumbers(appVersion);
  const publication = `${lettersAndDigits(stamp, 24) || '0'}.${lettersAndDigits(sha, 12) || 'nogit'}`;
  return `${major}.${minor}.${patch + 1}-ota.${publication}+${major}.${minor}.${patch}`;
}
