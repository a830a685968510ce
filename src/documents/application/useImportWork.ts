import { useIsMutating, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import {
  type APPLICATION_FILTERS,
  type ApplicationKind,
  type ApplicationPreview,
  ImportApplication,
} from '../../core/contracts/importApplication.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useReason } from '../../editing/reason/useReason.ts';
import type { SeenItem } from './changeItems.ts';
import { type ImportStep, isStepOpen, sectionOf } from './importSteps.ts';

/** Of every write of this screen, so that one waits for the other. */
export const WRITE_NAME = 'importApplication';

const beginning = {
  step: 1 as ImportStep,
  page: 1,
  kind: '' as ApplicationKind | '',
  preview: null as ApplicationPreview | null,
  isAcknowledged: false,
};

export type ImportWork = ReturnType<typeof useImportWork>;

/** The import that is open, how far it has come, and what of it is being looked at. */
export function useImportWork(projectId: string) {
  const [applicationId, setApplicationId] = useState<string>();
  const [place, setPlace] = useState(beginning);
  const [filter, setFilter] = useState<(typeof APPLICATION_FILTERS)[number]>('ALL');
  const reason = useReason(`import-application/${projectId}`);
  const [reviewed, setReviewed] = useState<SeenItem | null>(null);
  const [names, setNames] = useState<Readonly<Record<string, string>>>({});
  const isWriting = useIsMutating({ mutationKey: [WRITE_NAME] }) > 0;

  const { step, page, kind } = place;
  const path = apiPath`/projects/${projectId}/import-applications/${applicationId ?? 'none'}`;
  const pagePath = withQuery(path, {
    page,
    status: filter,
    section: sectionOf(step),
    objectType: kind || undefined,
  });
  const shown = readQuery(queryKeys.importApplication(projectId, pagePath), pagePath, ImportApplication, {
    timeoutMs: LONG_REQUEST_TIMEOUT_MS,
  });
  const query = useQuery({
    ...shown,
    // What stood there stays until the next page is read, but never that of another import.
    placeholderData: (last, lastQuery) =>
      String(lastQuery?.queryKey[2]).startsWith(`${path}?`) ? last : undefined,
    enabled: applicationId !== undefined,
  });
  const data = applicationId === undefined ? undefined : query.data;
  const change = (next: Partial<typeof beginning>) => setPlace((last) => ({ ...last, ...next }));
  const forms = useGuardedPart();
  /** Takes a step that leaves the open form, if there is one. */
  const leaveForm = (step: () => void) =>
    forms.askBefore(() => {
      setReviewed(null);
      step();
    });

  return {
    projectId,
    applicationId,
    /** Of the open import. */
    path,
    /** How the page in sight is read. */
    shown,
    query,
    data,
    ...place,
    filter,
    reason,
    reviewed,
    names: { choices: data?.choices ?? [], existing: names },
    isWriting,
    reportForm: forms.report,
    canOpen: (next: ImportStep) =>
      isStepOpen(next, { application: data?.application, preview: place.preview }),
    open: (id: string) =>
      leaveForm(() => {
        setApplicationId(id);
        setPlace({ ...beginning, step: 2 });
      }),
    goTo: (next: ImportStep) => leaveForm(() => change({ step: next, page: 1, kind: '' })),
    turnTo: (next: number) => leaveForm(() => change({ page: next })),
    showKind: (next: ApplicationKind | '') => leaveForm(() => change({ kind: next, page: 1 })),
    showFilter: (next: typeof filter) =>
      leaveForm(() => {
        setFilter(next);
        change({ page: 1 });
      }),
    showPreview: (preview: ApplicationPreview) => setPlace({ ...beginning, step: 4, preview }),
    /** Of an import that changes, no preview holds. */
    dropPreview: () => change({ preview: null, isAcknowledged: false }),
    acknowledge: (isAcknowledged: boolean) => change({ isAcknowledged }),
    /** Opens an item, or none; `then` goes along with that. */
    review: (seen: SeenItem | null, then?: () => void) =>
      leaveForm(() => {
        setReviewed(seen);
        then?.();
      }),
    endReview: () => setReviewed(null),
    rememberName: (reference: string, name: string) =>
      setNames((last) => (last[reference] === name ? last : { ...last, [reference]: name })),
  };
}
