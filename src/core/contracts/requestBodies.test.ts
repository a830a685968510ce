import { describe, expect, it } from 'vitest';
import type { z } from 'zod';
import {
  CompanyRegistrationInput,
  EmployeeInput,
  LoginInput,
  PasswordChangeInput,
  UserCreateInput,
} from './accounts.ts';
import { BundleInput, BundleUpdateInput } from './bundles.ts';
import { CableConstructionInput, CableEndInput } from './cables.ts';
import { DocumentUploadInput, SourceReferenceInput } from './documents.ts';
import { IMPORT_ENTRY_FIELDS, ImportEntryInput } from './importEntries.ts';
import { KvzCableLengthInput, KvzCassettesInput, KvzInput, KvzUpdateInput } from './kvz.ts';
import { ConnectionInput, MuffeCableWorkInput, MuffeCommentInput } from './muffe.ts';
import { ProjectCreateInput, ProjectInput } from './projects.ts';
import { SchachtInput } from './schacht.ts';
import {
  AssignmentBatchInput,
  PlanApprovalInput,
  ReserveInput,
  SplicePlanUpdateInput,
  SpliceProgressInput,
} from './splicePlans.ts';

const id = '6f9619ff-8b86-4011-b42d-00c04fc964ff';
const version = 0;
const place = { number: '12', address: 'Am Ring 3' };
const bundle = { designation: 'MRV 1', diameter: 10 };
const marking = { color: 'RED', identifier: 'R1' };
const passwords = { password: 'long enough!', confirmPassword: 'long enough!' };
const company = { companyName: 'Nord Bau', login: 'chef', email: 'chef@nord.example', ...passwords };
const upload = { title: 'Plan', documentVersion: '1', originalName: 'plan.PDF' };
const pair = { sourceTubeId: id, targetTubeId: id };
const approval = { version, validationToken: 't'.repeat(64) };

describe('request contracts', () => {
  it.each<[string, z.ZodType, unknown, unknown]>([
    [
      'a login',
      LoginInput,
      { login: ' Field.Crew1 ', password: ' x ' },
      { login: 'field.crew1', password: ' x ' },
    ],
    ['a company', CompanyRegistrationInput, { ...company, adminName: '  ' }, company],
    ['an e-mail address', CompanyRegistrationInput, { ...company, email: ' Chef@Nord.example ' }, company],
    [
      'an employee',
      EmployeeInput,
      { login: 'crew', name: 'Jo', password: 'long enough!', email: '' },
      { login: 'crew', name: 'Jo', password: 'long enough!', email: null },
    ],
    [
      'a project',
      ProjectInput,
      { name: ' Nord\r\nSu\u0308d\t 1\u00a0 b ' },
      { name: 'Nord Süd 1 b', locality: '', description: null, status: 'ACTIVE' },
    ],
    [
      'a blank description',
      ProjectInput,
      { name: 'Nord', description: ' ' },
      { name: 'Nord', locality: '', description: '', status: 'ACTIVE' },
    ],
    [
      'a new project',
      ProjectCreateInput,
      { name: 'Nord', description: ' ' },
      { name: 'Nord', locality: '', description: null, status: 'ACTIVE' },
    ],
    ['a cabinet', KvzInput, place, { ...place, latitude: null, longitude: null }],
    [
      'a connection',
      ConnectionInput,
      { targetType: 'KVZ', targetId: id.toUpperCase(), lineIdentifier: 'L' },
      { targetType: 'KVZ', targetId: id, lineIdentifier: 'L' },
    ],
    [
      'an approval',
      PlanApprovalInput,
      approval,
      { ...approval, confirmReplacement: false, acknowledgeCompletedChanges: false, carryUnchanged: false },
    ],
    [
      'a source reference',
      SourceReferenceInput,
      {},
      { documentId: null, page: null, reference: null, revisionId: null },
    ],
    [
      'an import entry',
      ImportEntryInput,
      { objectType: 'Evs', fields: { a: [1] } },
      {
        objectType: 'Evs',
        fields: { a: [1] },
        proposedAction: 'CREATE',
        existingObjectId: null,
        regionIds: [],
      },
    ],
  ])('normalize and complete %s', (_name, contract, body, expected) => {
    expect(JSON.parse(JSON.stringify(contract.parse(body)))).toEqual(expected);
  });
});

describe('request contracts, given valid input,', () => {
  it.each<[string, z.ZodType, unknown]>([
    ['a cleared marker', CableEndInput, { version, marker: null }],
    ['a marker with six decimal places', CableEndInput, { version, marker: 1.123456 }],
    ['the largest marker', CableEndInput, { version, marker: 1e9 }],
    ['a cleared drum', CableEndInput, { version, cableDrumId: null }],
    ['no cassettes at all', KvzCassettesInput, { plannedCassettes: 0, installedCassettes: 0, version }],
    ['a cleared cable length of a cabinet', KvzCableLengthInput, { cableLength: null, version }],
    ['a cleared cable length of a direction', MuffeCableWorkInput, { cableLength: null, version }],
    ['a general comment', MuffeCommentInput, { text: 'nass' }],
    ['twelve ducts', BundleInput, { ...bundle, ductCount: 12 }],
    ['a cleared bundle note', BundleUpdateInput, { designation: 'MRV', note: null, version }],
    ['144 fibres in tubes of 12', CableConstructionInput, { rezizCount: 144, fibersPerTube: 12, version }],
    ['a cleared plan note', SplicePlanUpdateInput, { version, note: null }],
    ['progress without a comment', SpliceProgressInput, { version, completed: true }],
    ['a first upload', DocumentUploadInput, upload],
    ['an entry without fields', IMPORT_ENTRY_FIELDS.Evs, {}],
  ])('accept %s', (_name, contract, body) => {
    expect(contract.safeParse(body).error?.issues).toBeUndefined();
  });
});

describe('request contracts, given invalid input,', () => {
  const anyMessage = expect.any(String);
  it.each<[string, z.ZodType, unknown, string, string]>([
    ['an unknown field', KvzInput, { ...place, id }, '', anyMessage],
    ['a blank number', KvzInput, { ...place, number: '  ' }, 'number', anyMessage],
    [
      'a name of 101 characters that take two UTF-16 code units each',
      ProjectInput,
      { name: '𝒳'.repeat(101) },
      'name',
      anyMessage,
    ],
    [
      'a latitude without a longitude',
      KvzInput,
      { ...place, latitude: 52 },
      '',
      'Coordinates must be supplied together',
    ],
    [
      'an update with a latitude but no longitude',
      KvzUpdateInput,
      { ...place, latitude: 52, version },
      '',
      'Coordinates must be supplied together',
    ],
    [
      'a manhole with a longitude but no latitude',
      SchachtInput,
      { ...place, longitude: 13 },
      '',
      'Coordinates required together',
    ],
    [
      'more installed than planned cassettes',
      KvzCassettesInput,
      { plannedCassettes: 4, installedCassettes: 5, version },
      '',
      'Installed must not exceed planned',
    ],
    ['a missing cable length', KvzCableLengthInput, { version }, 'cableLength', anyMessage],
    [
      'a marker with seven decimal places',
      CableEndInput,
      { version, marker: 1.1234567 },
      'marker',
      'Maximum six decimal places',
    ],
    ['a negative marker', CableEndInput, { version, marker: -0.5 }, 'marker', anyMessage],
    ['a fractional version', CableEndInput, { version: 1.5, marker: 1 }, 'version', anyMessage],
    ['an update of a cable end without changes', CableEndInput, { version }, '', 'No changes'],
    [
      'an update of a cable end with only an undefined value',
      CableEndInput,
      { version, marker: undefined },
      '',
      'No changes',
    ],
    [
      'an update of a direction without changes',
      MuffeCableWorkInput,
      { version },
      '',
      'At least one field is required',
    ],
    ['an update of a plan without changes', SplicePlanUpdateInput, { version }, '', 'No changes'],
    [
      'a comment on two subjects',
      MuffeCommentInput,
      { text: 'nass', checklistCode: 'CABLE', workId: id },
      '',
      'Choose a single scope',
    ],
    [
      'a connection to a POP',
      ConnectionInput,
      { targetType: 'POP', targetId: id, lineIdentifier: 'L' },
      'targetType',
      anyMessage,
    ],
    [
      'an unmarked 13th duct',
      BundleInput,
      { ...bundle, ductCount: 13 },
      '',
      'Explicit markings required after duct 12',
    ],
    [
      'two ducts with the same identifier',
      BundleInput,
      { ...bundle, ductCount: 14, extraMarkings: [marking, { ...marking, identifier: ' R1 ' }] },
      '',
      'Duplicate extra identifier',
    ],
    [
      'a cable with an incomplete tube',
      CableConstructionInput,
      { rezizCount: 100, fibersPerTube: 12, version },
      'rezizCount',
      'Invalid tube construction',
    ],
    [
      '65536 tubes',
      CableConstructionInput,
      { rezizCount: 65_536, fibersPerTube: 1, version },
      'rezizCount',
      'Invalid tube construction',
    ],
    ['an empty list of tube pairs', AssignmentBatchInput, { version, pairs: [] }, 'pairs', anyMessage],
    ['101 tube pairs', AssignmentBatchInput, { version, pairs: Array(101).fill(pair) }, 'pairs', anyMessage],
    ['257 reserves', ReserveInput, { version, tubeIds: Array(257).fill(id) }, 'tubeIds', anyMessage],
    [
      'a short token',
      PlanApprovalInput,
      { ...approval, validationToken: 't' },
      'validationToken',
      anyMessage,
    ],
    ['a short reason', PlanApprovalInput, { ...approval, carryReason: ' ab ' }, 'carryReason', anyMessage],
    [
      'a blank comment',
      SpliceProgressInput,
      { version, completed: true, comment: ' ' },
      'comment',
      anyMessage,
    ],
    ['a login with a space', LoginInput, { login: 'field crew', password: 'x' }, 'login', anyMessage],
    ['a login with a plus sign', LoginInput, { login: 'crew+1', password: 'x' }, 'login', anyMessage],
    [
      'two different passwords',
      CompanyRegistrationInput,
      { ...company, confirmPassword: 'another one!' },
      'confirmPassword',
      'PASSWORDS_DO_NOT_MATCH',
    ],
    [
      'two different new passwords',
      PasswordChangeInput,
      { currentPassword: 'x', newPassword: 'long enough!', confirmPassword: 'another one!' },
      'confirmPassword',
      'PASSWORDS_DO_NOT_MATCH',
    ],
    [
      'a short password',
      CompanyRegistrationInput,
      { ...company, password: 'elevenchars', confirmPassword: 'elevenchars' },
      'password',
      anyMessage,
    ],
    [
      'a blank e-mail address',
      EmployeeInput,
      { login: 'crew', name: 'Jo', password: 'long enough!', email: ' ' },
      'email',
      anyMessage,
    ],
    [
      'an account without login and e-mail address',
      UserCreateInput,
      { name: 'Jo', password: 'long enough!' },
      'login',
      'LOGIN_REQUIRED',
    ],
    [
      'a path as a file name',
      DocumentUploadInput,
      { ...upload, originalName: 'a/b.pdf' },
      'originalName',
      anyMessage,
    ],
    [
      'a file of another type',
      DocumentUploadInput,
      { ...upload, originalName: 'plan.pdf.txt' },
      'originalName',
      anyMessage,
    ],
    [
      'a file name that consists only of its extension',
      DocumentUploadInput,
      { ...upload, originalName: '.pdf' },
      'originalName',
      anyMessage,
    ],
    [
      'a line break in a file name',
      DocumentUploadInput,
      { ...upload, originalName: 'a\nb.pdf' },
      'originalName',
      anyMessage,
    ],
    [
      'a replaced document without its version',
      DocumentUploadInput,
      { ...upload, previousId: id },
      '',
      anyMessage,
    ],
    ['a page number without a document', SourceReferenceInput, { page: 3 }, '', anyMessage],
    ['a field of another object type', IMPORT_ENTRY_FIELDS.Evs, { designation: 'EVS 1' }, '', anyMessage],
  ])('refuse %s', (_name, contract, body, path, message) => {
    const issues = contract.safeParse(body).error?.issues ?? [];
    expect(issues.map((issue) => [issue.path.join('.'), issue.message])).toContainEqual([path, message]);
  });
});
