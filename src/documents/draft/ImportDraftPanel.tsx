import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { ChevronRight, Plus } from 'lucide-react';
import { useRef, useState } from 'react';
import { Link } from 'react-router';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type EmptyInput, serverWrite } from '../../core/api/serverWrite.ts';
import { IMPORT_ENTRY_STATES } from '../../core/contracts/enumerations.ts';
import { ImportDraftAnswer, type ImportEntry } from '../../core/contracts/importEntries.ts';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { FilterSelect } from '../../core/ui/FilterSelect.tsx';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { documentPath, sourceLink } from '../documentPaths.ts';
import { SavingBar } from '../SavingBar.tsx';
import { useDocumentAddress } from '../useDocumentAddress.ts';
import { EntryKindFilter } from '../workspace/EntryKindFilter.tsx';
import { useListWithOpen } from '../workspace/useListWithOpen.ts';
import { EntryEditor } from './EntryEditor.tsx';
import { titleEntry } from './entryFields.ts';
import { type DraftPlace, entriesQuery, entryQuery } from './importEntries.ts';
import './draft.css';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
}

/** Used in the address instead of an id while the user creates an entry. */
const NEW = 'new';

/** Lists the entries of a document's import draft. The address contains the id of the open entry. */
export function ImportDraftPanel({ projectId, documentId }: Props) {
  const { t } = useTexts();
  const { entry: openId, change } = useDocumentAddress();
  const write = useServerWrite('document');
  const path = joinPaths(documentPath(projectId, documentId), apiPath`/import-draft`);
  const query = readQuery(queryKeys.documentPart(projectId, path), path, ImportDraftAnswer);
  const draft = useQuery(query);
  // A colleague's new analysis can replace the draft, but not while the user is editing one of its entries.
  const revision = useHeldWhileDirty(draft.data?.revision, draft.data ? documentId : '');
  if (!draft.data) return <QueryState query={draft} />;

  const open = (entry: string | null) => change({ entry });
  const create = () =>
    write.mutate(
      serverWrite<EmptyInput>(
        'POST',
        path,
        {},
        searchChange(query, (now) => now.revision !== null),
      ),
    );
  return (
    <>
      <div className="heading">
        <h2>{t('documents.importDraft')}</h2>
        {revision ? (
          <button type="button" disabled={openId === NEW} onClick={() => open(NEW)}>
            <Plus size={20} aria-hidden />
            {t('documents.newEntry')}
          </button>
        ) : (
          <RunButton className="primary" isRunning={write.isPending} onClick={create}>
            {t('documents.createDraft')}
          </RunButton>
        )}
      </div>
      <SavingBar isSaving={write.isPending} />
      <ErrorAlert error={write.error} />
      {revision && (
        <div className="import-draft">
          <EntryList
            place={{ projectId, revisionId: revision.id }}
            documentId={documentId}
            openId={openId}
            onOpen={open}
          />
          {openId && (
            <OpenEntry
              key={openId}
              place={{ projectId, revisionId: revision.id }}
              documentId={documentId}
              entryId={openId}
              onCreated={open}
              onClose={() => open(null)}
            />
          )}
        </div>
      )}
      <QueryState query={draft} />
      <p className="soft">{t('documents.draftNotice')}</p>
    </>
  );
}

interface EntryListProps {
  readonly place: DraftPlace;
  readonly documentId: string;
  readonly openId: string | undefined;
  readonly onOpen: (entryId: string) => void;
}

const allEntries = { status: '', objectType: '', search: '' };

function EntryList({ place, documentId, openId, onOpen }: EntryListProps) {
  const { t } = useTexts();
  const [{ page, filter }, setView] = useState({ page: 1, filter: allEntries });
  const query = useQuery({ ...entriesQuery(place, page, filter), placeholderData: keepPreviousData });
  // A decision can remove the entry from the filtered list. The list still shows it, so that the user can continue
  // from there.
  const [lastId, setLastId] = useState<string>();
  const isListed = !query.isPlaceholderData && query.data?.items.some(({ id }) => id === openId);
  if (isListed && openId !== lastId) setLastId(openId);
  const last = useQuery({ ...entryQuery(place, lastId ?? 'none'), enabled: lastId !== undefined });
  const list = useListWithOpen(query, lastId === undefined ? undefined : last.data);
  // An entry opened by a link may have no row in the list. The list takes the focus when such an entry is closed.
  const section = useRef<HTMLDivElement>(null);
  useFocusWhenLost(section, openId ?? '');
  function show(next: typeof filter, nextPage: number) {
    setLastId(undefined);
    setView({ page: nextPage, filter: next });
  }
  const narrow = (next: Partial<typeof allEntries>) => show({ ...filter, ...next }, 1);
  return (
    <div ref={section} tabIndex={-1} className="entry-list">
      <div className="list-filter">
        <DebouncedSearchField value={filter.search} onChange={(search) => narrow({ search })} />
        <FilterSelect
          label={t('status')}
          allLabel={t('allStatuses')}
          value={filter.status}
          onChange={(status) => narrow({ status })}
          options={IMPORT_ENTRY_STATES.map((state) => ({
            value: state,
            label: t(`documents.entryStatuses.${state}`),
          }))}
        />
        <EntryKindFilter value={filter.objectType} onChange={(objectType) => narrow({ objectType })} />
      </div>
      <PagedList
        query={list}
        page={page}
        onPage={(next) => show(filter, next)}
        isNarrowed={Object.values(filter).some(Boolean)}
      >
        {(entries) => (
          <ul className="panel rows">
            {entries.map((entry) => (
              <li key={entry.id} aria-current={entry.id === openId || undefined}>
                <EntryRow
                  projectId={place.projectId}
                  documentId={documentId}
                  entry={entry}
                  onOpen={() => onOpen(entry.id)}
                />
              </li>
            ))}
          </ul>
        )}
      </PagedList>
    </div>
  );
}

interface EntryRowProps {
  readonly projectId: string;
  readonly documentId: string;
  readonly entry: ImportEntry;
  readonly onOpen: () => void;
}

function EntryRow({ projectId, documentId, entry, onOpen }: EntryRowProps) {
  const { t } = useTexts();
  const { status, proposedAction, regions } = entry;
  return (
    <div className="entry-row">
      <b>{titleEntry(entry)}</b>
      <IconButton icon={ChevronRight} label={t('documents.reviewEntry')} onPress={onOpen} />
      <p className="entry-state">
        <StatusBadge status={status} label={t(`documents.entryStatuses.${status}`)} />
        <small>{t(`documents.actions.${proposedAction}`)}</small>
        {regions.map(({ id, pageNumber }) => {
          const page = t('documents.pageNumber', { page: pageNumber });
          return (
            <Link
              key={id}
              to={sourceLink(projectId, documentId, pageNumber, id)}
              aria-label={`${t('documents.showSource')} · ${page}`}
            >
              {page}
            </Link>
          );
        })}
      </p>
    </div>
  );
}

interface OpenEntryProps {
  readonly place: DraftPlace;
  readonly documentId: string;
  readonly entryId: string;
  readonly onCreated: (entryId: string) => void;
  readonly onClose: () => void;
}

function OpenEntry({ place, documentId, entryId, ...callbacks }: OpenEntryProps) {
  const isNew = entryId === NEW;
  const query = useQuery({ ...entryQuery(place, entryId), enabled: !isNew });
  if (!isNew && !query.data) return <QueryState query={query} />;
  return <EntryEditor {...place} documentId={documentId} entry={query.data ?? null} {...callbacks} />;
}
