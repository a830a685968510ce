import { useSearchParams } from 'react-router';
import { WorkObjectKind } from '../../core/contracts/work.ts';

export const FIELD_TABS = ['packages', 'queue', 'conflicts'] as const;
type FieldTab = (typeof FIELD_TABS)[number];

/** What the address of the field-work screen asks for, and the steps that change it. Back undoes each of them. */
export function useFieldAddress() {
  const [parameters, setParameters] = useSearchParams();
  const read = (name: string) => parameters.get(name) || undefined;
  const kind = WorkObjectKind.safeParse(read('kind') ?? 'Kvz').data;

  /** An empty value leaves the address. What changes within the page leaves it where it is. */
  function change(values: Readonly<Record<string, string>>, preventScrollReset = true) {
    const merge = (current: URLSearchParams) => {
      const next = new URLSearchParams(current);
      for (const [name, value] of Object.entries(values)) {
        if (value === '') next.delete(name);
        else next.set(name, value);
      }
      return next;
    };
    setParameters(merge, { preventScrollReset });
  }

  return {
    projectId: read('project'),
    objectId: read('object'),
    cableId: read('cable'),
    assignmentId: read('assignment'),
    category: read('category'),
    /** None for a kind that there isn't. */
    kind,
    tab: FIELD_TABS.find((tab) => tab === read('screen')) ?? 'packages',
    openObject: (projectId: string, objectId: string) =>
      change({ project: projectId, object: objectId, screen: '', cable: '', assignment: '' }, false),
    openTab: (tab: FieldTab) => change({ screen: tab, object: '', cable: '', assignment: '' }),
    selectProject: (projectId: string) =>
      change({ project: projectId, object: '', cable: '', assignment: '' }),
    chooseKind: (next: WorkObjectKind) =>
      change({ kind: next, rw: '', status: '', montageStatus: '', page: '' }),
  };
}

export type FieldAddress = ReturnType<typeof useFieldAddress>;
