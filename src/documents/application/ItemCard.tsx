import { type ApiPath, apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { ApplicationItem, ApplicationItemsInput } from '../../core/contracts/importApplication.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { FactList } from '../../core/ui/FactList.tsx';
import { useSentTick } from '../../editing/useSentTick.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { DocumentFocus } from '../workspace/useDocumentFocus.ts';
import { changeItem, type SeenItem } from './changeItems.ts';
import {
  listFacts,
  nameCandidate,
  nameKind,
  nameRecord,
  nameReference,
  type ReferenceNames,
} from './describeValues.ts';

interface Props {
  /** Of the import. */
  readonly path: ApiPath;
  readonly seen: SeenItem;
  readonly names: ReferenceNames;
  readonly focus: DocumentFocus;
  readonly reason: string;
  /** Whether it can be taken into the import or out of it. */
  readonly canSelect: boolean;
  readonly canReview: boolean;
  readonly onSelect: () => void;
  readonly onReview: () => void;
}

/** One object or connection that the import proposes. */
export function ItemCard(props: Props) {
  const { path, seen, names, focus, reason, canSelect, canReview, onSelect, onReview } = props;
  const { item, version } = seen;
  const { t, locale } = useTexts();
  const write = useServerWrite('importApplication', { send: (sent) => changeItem(sent, path, seen) });
  const { row, box } = useSentTick({
    write,
    checked: item.selected,
    disabled: !canSelect,
    describe: (selected) =>
      serverWrite<ApplicationItemsInput>('PATCH', joinPaths(path, apiPath`/items`), {
        version,
        ids: [item.id],
        reason,
        selected,
      }),
  });
  const { candidates, dependencies } = item;
  return (
    <article aria-labelledby={headingId(item)}>
      <div className="heading">
        <h3 id={headingId(item)} tabIndex={-1}>
          {nameKind(item.objectType)} · {nameRecord(item.fields)}
        </h3>
        <span className={`badge ${item.recognitionCategory === 'CONFLICT' ? 'attention' : ''}`}>
          {t(`topology.states.${item.recognitionCategory}`)}
        </span>
      </div>
      <p className="soft">
        {t(item.confirmed ? 'importApplication.confirmed' : 'importApplication.unconfirmed')} ·{' '}
        {t(`importApplication.actions.${item.action}`)}
      </p>
      {item.original.preservedReview != null && !item.confirmed && (
        <p>{t('importApplication.preservedReview')}</p>
      )}
      <Reasons codes={item.reasons} />
      <div ref={row} className="check">
        <label>
          <input
            {...box}
            onChange={(event) => {
              onSelect();
              box.onChange(event);
            }}
          />
          {t('importApplication.select')}
        </label>
      </div>
      <ErrorAlert error={write.error} />
      <div className="actions">
        <ShowSource item={item} focus={focus} />
        <button type="button" disabled={!canReview} onClick={onReview}>
          {t('importApplication.review')}
        </button>
      </div>
      <CollapsibleSection title={t('importApplication.values')} onDemand>
        <h4>{t('importApplication.original')}</h4>
        <FactList facts={listFacts(item.original, names, locale)} />
        <h4>{t('importApplication.proposed')}</h4>
        <FactList facts={listFacts(item.fields, names, locale)} />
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
    </article>
  );
}

export function headingId({ id }: Pick<ApplicationItem, 'id'>): string {
  return `item-${id}`;
}

/** What stands in the way of an item. */
export function Reasons({ codes }: { readonly codes: readonly string[] }) {
  const { tFirst } = useTexts();
  if (codes.length === 0) return null;
  return (
    <ul className="item-reasons">
      {codes.map((code) => (
        <li key={code}>{tFirst([`importApplication.errors.${code}`, `errors.${code}`]) ?? code}</li>
      ))}
    </ul>
  );
}

interface SourceProps {
  readonly item: Pick<ApplicationItem, 'sources'>;
  readonly focus: DocumentFocus;
}

export function ShowSource({ item, focus }: SourceProps) {
  const { t } = useTexts();
  const region = sourceRegion(item);
  if (!region) return null;
  return (
    <button type="button" onClick={() => focus.showSource(region)}>
      {t('reference.showSource')}
    </button>
  );
}

/** The first place in the document that tells of an item. */
export function sourceRegion({ sources: [source] }: Pick<ApplicationItem, 'sources'>) {
  return source && { ...source.rectangle, pageNumber: source.pageNumber, id: 'application-source' };
}
