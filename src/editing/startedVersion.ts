import type { Version } from '../core/contracts/fields.ts';

/** The version that the user of a `VersionedForm` began with; the current one if he hasn't been in it. */
export function startedVersion(form: HTMLFormElement, current: Version): Version {
  const { version } = form.dataset;
  return version === undefined ? current : Number(version);
}
