import { useSearchParams } from 'react-router';
import { WorkObjectKind } from '../../core/contracts/work.ts';

export const FIELD_TABS = ['packages', 'queue', 'conflicts'] as const;
type FieldTab = (typeof FIELD_TABS)[number];

/** The URL parameters of the device screen, and functions that change them. Back undoes each change. */
export function useFieldAddress() {
  const [parameters, setParameters] = useSearchParams();
  const read = (name: string) => parameters.get(name) || undefined;
  const kind = WorkObjectKind.safeParse(read('kind') ?? 'Kvz').data;

  /** An empty value removes its parameter. The page keeps its scroll position, unless another object is opened. */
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
    /** Undefined if the URL contains an unknown kind. */
    kind,
    tab: FIELD_TABS.find((tab) => tab === read('screen')) ?? 'packages',
    openObject: (projectId: string, objectId: string) =>
      change({ project: projectId, object: objectId, screen: '', cable: '', assignment: '' }, false),
    openTab: (tab: FieldTab) => change({ screen: tab, object: '', cable: '', assignment: '' }),
    selectProject: (projectId: string) =>
      change({ project: projectId, object: '', cable: '', assignment: '', page: '' }),
    chooseKind: (next: WorkObjectKind) =>
      change({ kind: next, rw: '', status: '', montageStatus: '', page: '' }),
  };
}

export type FieldAddress = ReturnType<typeof useFieldAddress>;
