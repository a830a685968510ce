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

/** The list of drafts asks for every import's model again and again. */
const lastBuilt = new WeakMap<FullSource, Built>();

/** An import's model as things stand, made once for each version. */
export function modelOf({ source, changes, version }: FullImport, language: IssueLanguage): ImportModel {
  const last = lastBuilt.get(source);
  if (last?.version === version && last.language === language) return last.model;
  const model = buildModel(source, changes, language);
  lastBuilt.set(source, { version, language, model });
  return model;
}

/** Spares an import the making of a model that is known already. */
export function keepModel(
  { source, version }: FullImport,
  language: IssueLanguage,
  model: ImportModel,
): void {
  lastBuilt.set(source, { version, language, model });
}

/** Whether a project can be made of an import at all. */
export function isFullImport(draft: ImportRecord): draft is FullImport {
  return draft.source.kind !== 'PARTIAL_PDF';
}
