import { useRef } from 'react';
import type { ApplicationItem } from '../../core/contracts/importApplication.ts';
import { joinKind } from '../../core/display/joinKind.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { useOptimisticCheckbox } from '../../editing/writing/useOptimisticCheckbox.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ReviewRow } from '../workspace/ReviewRow.tsx';
import { ShowSourceButton } from '../workspace/ShowSourceButton.tsx';
import type { DocumentFocus } from '../workspace/useDocumentFocus.ts';
import { changeItem, describeChange, type SeenItem } from './changeItems.ts';
import { listFacts, nameCandidate, nameItem, nameKind, nameReason, nameReference } from './describeValues.ts';
import { ItemReview } from './ItemReview.tsx';
import type { ImportWork } from './useImportWork.ts';

interface Props {
  readonly work: ImportWork;
  readonly seen: SeenItem;
  readonly focus: DocumentFocus;
  readonly isDraft: boolean;
  /** Whether the row can't be expanded now, since a preview is about to replace the list. */
  readonly isHeld: boolean;
}

/** An object or connection that is to be imported. The row expands for its review. */
export function ItemRow({ work, seen, focus, isDraft, isHeld }: Props) {
  const { t } = useTexts();
  const { path, reason, reviewed } = work;
  const { item, version } = seen;
  const { id, objectType, confirmed, action, reasons, recognitionCategory: category } = item;
  const write = useServerWrite('importApplication', {
    send: (sent, post) => changeItem(sent, post, path, seen),
    onAnswer: reason.markUsed,
  });
  const row = useRef<HTMLDivElement>(null);
  const box = useOptimisticCheckbox({
    write,
    checked: item.selected,
    version,
    disabled: !isDraft || work.isWriting || reason.isMissing,
    createWrite: (selected) =>
      describeChange(work, item, { version, ids: [id], reason: reason.text, selected }),
  });
  // Returns the focus to the checkbox, which is disabled during every write of the import.
  useReturningFocus(row, write.isPending || work.isWriting);
  const title = joinKind(nameKind(objectType), nameItem(item.fields, work.names));
  const isOpen = reviewed?.item.id === id;
  // The reasons against an import only matter if the item is selected. Otherwise only the expanded row shows them.
  const isBlocked = item.selected && reasons.length > 0;
  const note = [
    t(confirmed ? 'importApplication.confirmed' : 'importApplication.unconfirmed'),
    t(`importApplication.actions.${action}`),
  ];
  return (
    <div ref={row} className="import-item">
      <input
        {...box}
        aria-describedby={isDraft && reason.isMissing ? reason.askedBy : undefined}
        aria-label={`${t('importApplication.select')}: ${title}`}
        onChange={(event) => {
          work.dropPreview();
          box.onChange(event);
        }}
      />
      <ReviewRow
        title={title}
        note={[...note, ...(isBlocked ? reasons.map(nameReason) : [])].join(' · ')}
        state={category}
        stateLabel={t(`topology.states.${category}`)}
        isOpen={isOpen}
        isDisabled={isHeld}
        onToggle={() =>
          isOpen ? work.review(null) : work.review(seen, () => focus.focus(sourceRegion(item) ?? null))
        }
      >
        {isOpen && (
          <>
            {!isBlocked && reasons.map((code) => <p key={code}>{nameReason(code)}</p>)}
            <div className="actions">
              <ShowSource item={item} focus={focus} />
            </div>
            {isDraft && <ItemReview work={work} opened={reviewed} />}
            <ItemDetails work={work} item={item} />
          </>
        )}
      </ReviewRow>
      <ErrorAlert error={write.error} />
    </div>
  );
}

/** Shows the item's values, similar existing objects, and the planned objects that it depends on. */
function ItemDetails({
  work: { names },
  item,
}: {
  readonly work: ImportWork;
  readonly item: ApplicationItem;
}) {
  const { t, locale } = useTexts();
  const { original, fields, confirmed, candidates, dependencies } = item;
  return (
    <>
      {original.preservedReview != null && !confirmed && <p>{t('importApplication.preservedReview')}</p>}
      <CollapsibleSection title={t('importApplication.values')}>
        <h3>{t('importApplication.original')}</h3>
        <FactList facts={listFacts(original, names, locale)} />
        <h3>{t('importApplication.proposed')}</h3>
        <FactList facts={listFacts(fields, names, locale)} />
      </CollapsibleSection>
      {candidates.length > 0 && (
        <CollapsibleSection title={t('importApplication.matches', { count: candidates.length })}>
          <ul className="rows">
            {candidates.map((candidate) => (
              <li key={candidate.id}>{nameCandidate(candidate)}</li>
            ))}
          </ul>
        </CollapsibleSection>
      )}
      {dependencies.length > 0 && (
        <CollapsibleSection title={t('importApplication.dependencies')}>
          <ul className="rows">
            {dependencies.map((key) => (
              <li key={key}>{nameReference(key, names)}</li>
            ))}
          </ul>
        </CollapsibleSection>
      )}
    </>
  );
}

interface SourceProps {
  readonly item: Pick<ApplicationItem, 'sources'>;
  readonly focus: DocumentFocus;
}

export function ShowSource({ item, focus }: SourceProps) {
  const region = sourceRegion(item);
  if (!region) return null;
  return <ShowSourceButton pageNumber={region.pageNumber} onClick={() => focus.showSource(region)} />;
}

/** The first place in the document where the item was found. Undefined if there is none. */
function sourceRegion({ sources: [source] }: SourceProps['item']) {
  return source && { ...source.rectangle, pageNumber: source.pageNumber, id: 'application-source' };
}
