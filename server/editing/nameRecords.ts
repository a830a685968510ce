/*
 * Turns the record ids found anywhere in a nested value into readable labels. collectIds gathers
 * the ids by field name, listFor lists the candidates for that name, and nameRecords keeps the
 * candidates whose ids occur. Ids without a matching record are left out silently.
 */
import type { FieldChoice } from '../../src/core/contracts/editing.ts';
import type { SearchedKind } from '../../src/core/contracts/objectSearch.ts';
import { cleanLabel } from '../../src/core/display/cleanLabel.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { type ListedObject, listObjects, nameCableWithRun } from '../views/listObjects.ts';

/**
 * A new id field gets labels only if it is added here or handled in listFor.
 */
const kindsByField: Readonly<Record<string, SearchedKind>> = {
  schachtId: 'Schacht',
  kvzId: 'Kvz',
  muffeId: 'Muffe',
  popId: 'Pop',
  cableId: 'CableConnection',
  connectionId: 'CableConnection',
  microductId: 'Microduct',
  sourceTubeId: 'CableTube',
  targetTubeId: 'CableTube',
  evsId: 'Evs',
  cassetteId: 'EvsCassette',
  positionId: 'EvsPosition',
};

/** Returns a label for each record id in the values, grouped by the name of the field that contains the id. */
export function nameRecords(
  store: Store,
  project: ProjectRecord,
  values: unknown,
): Record<string, FieldChoice[]> {
  const names: Record<string, FieldChoice[]> = {};
  for (const [field, ids] of collectIds(values)) {
    // The order follows the candidate list, not the order in which the ids were found.
    const choices = listFor(store, project, field).filter(({ id }) => ids.has(id));
    // Only cassettes and positions are chosen within a parent.
    const isPart = field === 'cassetteId' || field === 'positionId';
    // A field without a match gets no key at all, rather than an empty list.
    if (choices.length > 0) {
      names[field] = choices.map(({ id, label, parentId }) => ({
        id,
        label: cleanLabel(label, label),
        ...(isPart && { parentId }),
      }));
    }
  }
  return names;
}

function listFor({ records }: Store, project: ProjectRecord, field: string): ListedObject[] {
  const kind = kindsByField[field];
  if (kind === 'CableConnection') {
    // Earlier plans and log entries still contain cables that were removed.
    const cables = [...project.cables.values(), ...project.cablesOutside.values()];
    return cables.map((cable) => ({ id: cable.id, label: nameCableWithRun(project, cable) }));
  }
  if (kind !== undefined) return listObjects(project, kind);
  if (field === 'cableDrumId') {
    const drums = records.companies.get(project.companyId)?.drums.values() ?? [];
    return [...drums].map(({ id, drumNumber }) => ({ id, label: drumNumber }));
  }
  const isPerson = field === 'assigneeId' || field === 'confirmedById';
  // Other id fields, such as `planId`, are collected but get no labels.
  return isPerson ? [...records.users.values()].map(({ id, name }) => ({ id, label: name })) : [];
}

/**
 * The recursion passes one map along, so ids from all depths meet under their field name: `{
 * before: { popId: 'a' }, after: { popId: 'b' } }` gives popId the set a, b.
 */
function collectIds(values: unknown, idsByField = new Map<string, Set<string>>()): Map<string, Set<string>> {
  if (typeof values !== 'object' || values === null) return idsByField;
  for (const [field, value] of Object.entries(values)) {
    // Strings in an array have their index as field name, so they are not collected.
    if (typeof value !== 'string') collectIds(value, idsByField);
    else if (field.endsWith('Id')) idsByField.set(field, (idsByField.get(field) ?? new Set()).add(value));
  }
  return idsByField;
}
