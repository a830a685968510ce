import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchAllIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import { Evs, EvsInput } from '../../core/contracts/pops.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { objectRoute } from '../../editing/objectRoute.ts';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { evsPath } from './evsListQuery.ts';
import { type PopPlace, popPath } from './popPath.ts';

/** Adds an EVS with its empty cassettes to a POP. */
export function EvsForm({ pop }: { readonly pop: PopPlace }) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const form = useVersionedForm({
    values: { number: null, note: '' },
    numbers: { number: { min: 1, max: 1_000_000, places: 0 } },
    contract: EvsInput,
    keptAs: `evs-form:${pop.id}/new`,
    write,
    send: (body, then) => write.mutate(addEvs(pop, body), then),
    nameOfCreated: ({ number }) => `EVS ${number}`,
    pathOfCreated: (answer) =>
      objectRoute(pop.projectId, { kind: 'Evs', popId: pop.id, id: tryAnswer(Created, answer).data?.id }),
  });
  return (
    <VersionedForm form={form}>
      <DecimalField label={t('pop.evsNumber')} {...form.number('number')} required />
      <label>
        {t('description')}
        <TextArea {...form.text('note')} rows={2} maxLength={4000} />
      </label>
      <p className="soft">{t('pop.emptyStructureHint')}</p>
    </VersionedForm>
  );
}

const FoundEvs = Evs.pick({ id: true, number: true });

function addEvs(pop: PopPlace, { number, note }: EvsInput) {
  const list = readAllQuery(
    queryKeys.reziz('evsList', pop.id, String(number), 'all'),
    evsPath(pop, 'ADMIN', { search: String(number) }),
    FoundEvs,
  );
  return serverWrite<EvsInput>(
    'POST',
    joinPaths(popPath(pop), apiPath`/evs`),
    { number, note: note || null },
    searchAllIn(list, (evs) => evs.number === number),
  );
}
