/*
 * Reads and changes a company's settings and a user's own language. The company is looked up from
 * the signed-in user and never from the request, so nobody can name another one. Changes of the
 * company and its photo caption must bring the version they are based on.
 */
import { CompanyUpdateInput, PreferencesInput } from '../../src/core/contracts/accounts.ts';
import { PhotoCaption } from '../../src/core/contracts/photos.ts';
import { request, type SignedInCall } from '../http/request.ts';
import { found, nextVersion } from '../Refusal.ts';
import type { CompanyRecord } from '../records/people.ts';
import { userView } from '../views/people.ts';

/** The settings of a company, and the preferences of each user. */
export const companyRequests = [
  request('PATCH /me/preferences', {}, ({ store, user, read }) => {
    user.languageMode = read(PreferencesInput).languageMode;
    return { user: userView(store, user) };
  }),

  request('GET /company', { adminOnly: true }, (call) => companyView(companyOf(call))),

  request('PATCH /company', { adminOnly: true }, (call) => {
    const company = companyOf(call);
    const { name, version } = call.read(CompanyUpdateInput);
    // The version is checked first, so a stale request does not change the name.
    company.version = nextVersion(company.version, version);
    company.name = name;
    return companyView(company);
  }),

  request('PUT /photos/caption', { adminOnly: true }, (call) => {
    const company = companyOf(call);
    const caption = call.read(PhotoCaption);
    // The new revision overrides the one in the input. It is computed before the assignment, so a
    // refusal keeps the old caption.
    company.photoCaption = {
      ...caption,
      revision: nextVersion(company.photoCaption.revision, caption.revision),
    };
    return company.photoCaption;
  }),
];

export function companyOf({ store, user }: SignedInCall): CompanyRecord {
  return found(store.records.companies.get(user.companyId));
}

/**
 * Picks the fields by name, so the rest of the record, such as its cloud settings, stays on the
 * server.
 */
function companyView({ id, name, version }: CompanyRecord) {
  return { id, name, version };
}
