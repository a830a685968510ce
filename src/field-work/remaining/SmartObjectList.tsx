import { useMemo, useRef } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import type { WorkPackage } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject, WorkObjectKind } from '../../core/contracts/work.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { Pagination, type TurnPage } from '../../core/ui/Pagination.tsx';
import { useListPage } from '../../core/ui/useListPage.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { describeRemainingWork } from '../../offline/work/describeRemainingWork.ts';
import { filterRemainingWork } from '../../offline/work/filterRemainingWork.ts';
import { findAttention } from '../../offline/work/findAttention.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ObjectCards } from './ObjectCards.tsx';
import { ObjectTable } from './ObjectTable.tsx';
import { RemainingFilters } from './RemainingFilters.tsx';
import { readListFilter } from './readListFilter.ts';
import './remaining.css';
import { selectListed } from './selectListed.ts';

interface Props {
  /** A stored package, or the server's answer of the same shape. */
  readonly workPackage: WorkPackage & Pick<StoredPackage, 'preparation'>;
  readonly kind: WorkObjectKind;
  readonly operations?: readonly QueuedOperation[];
  /** Whether the list shows the device's data. */
  readonly offline?: boolean;
  /** Whether links lead to the objects' own pages instead of the device screen. Only matters with `offline`. */
  readonly canonical?: boolean;
  readonly onOpen?: (object: WorkObject) => void;
  readonly schachtId?: string;
  /** The name of the list's page in the URL, if the screen has several lists. */
  readonly pageName?: `${WorkObjectKind}Page`;
}

const NO_OPERATIONS: readonly QueuedOperation[] = [];

/** The objects of one kind with their remaining work. All settings of the list are stored in the URL. */
export function SmartObjectList(props: Props) {
  const { workPackage, kind, operations = NO_OPERATIONS, offline = false, canonical = false } = props;
  const { onOpen, schachtId, pageName } = props;
  const { t } = useTexts();
  const navigate = useNavigate();
  const [parameters] = useSearchParams();
  const [page, setPage] = useListPage(pageName);
  const section = useRef<HTMLElement>(null);
  const assigneeId = parameters.get('mine') === 'true' ? workPackage.user.id : undefined;
  const listed = useMemo(() => {
    const overlay = applyPendingOperations(workPackage, operations);
    const descriptions = overlay.objects.map((object) => describeRemainingWork(overlay, object));
    return selectListed(descriptions, { kind, schachtId, assigneeId });
  }, [workPackage, operations, kind, schachtId, assigneeId]);
  const found = useMemo(
    () => filterRemainingWork(listed, readListFilter(parameters, kind)),
    [listed, parameters, kind],
  );
  const attention = useMemo(() => findAttention(workPackage, operations), [workPackage, operations]);

  const projectId = workPackage.project.id;
  function linkTo({ kind: ownKind, id }: WorkObject) {
    return offline && !canonical
      ? `/offline?project=${projectId}&object=${id}`
      : objectPath(projectId, ownKind, id);
  }
  const turnTo: TurnPage = (next, how) => {
    setPage(next, how);
    if (pageName && how !== 'in place') section.current?.scrollIntoView();
  };
  const list = {
    rows: cutPage(found, page).items,
    projectId,
    attention,
    linkTo,
    onOpen: onOpen ?? ((object: WorkObject) => void navigate(linkTo(object))),
  };

  return (
    <section ref={section} className="smart-object-list" data-kind={kind}>
      <RemainingFilters kind={kind} />
      {offline && !workPackage.preparation?.complete && <small>{t('remaining.offlineScope')}</small>}
      <p role="status" className="soft">
        {t('network.total', { count: found.length })}
      </p>
      <ObjectTable {...list} />
      <ObjectCards {...list} />
      {found.length === 0 && <EmptyState isNarrowed={listed.length > 0} />}
      <Pagination page={page} total={found.length} onPage={turnTo} isEmpty={list.rows.length === 0} />
    </section>
  );
}
