import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { ImportRecord, ImportSource } from '../records/projectImports.ts';
import { buildModel } from './buildModel.ts';
import type { IssueLanguage } from './writeIssue.ts';

export type FullSource = Exclude<ImportSource, { kind: 'PARTIAL_PDF' }>;
export type FullImport = ImportRecord & { readonly source: FullSource };

interface Built {
  readonly version: number;
  readonly language: IssueLanguage;
  readonly model: ImportModel;
}

/** Memoized, since the list of drafts repeatedly needs the model of each import. */
const lastBuilt = new WeakMap<FullSource, Built>();

/** Returns the current model of an import, which is built once for each version. */
export function modelOf({ source, changes, version }: FullImport, language: IssueLanguage): ImportModel {
  const last = lastBuilt.get(source);
  if (last?.version === version && last.language === language) return last.model;
  const model = buildModel(source, changes, language);
  lastBuilt.set(source, { version, language, model });
  return model;
}

/** Stores a model that has already been built, so that `modelOf` doesn't build it again. */
export function keepModel(
  { source, version }: FullImport,
  language: IssueLanguage,
  model: ImportModel,
): void {
  lastBuilt.set(source, { version, language, model });
}

/** Whether an import is complete enough to create a project. */
export function isFullImport(draft: ImportRecord): draft is FullImport {
  return draft.source.kind !== 'PARTIAL_PDF';
}
