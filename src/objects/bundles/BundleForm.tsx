import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { searchCreatedIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type BundleInput, MicroductBundle } from '../../core/contracts/bundles.ts';
import { Created } from '../../core/contracts/created.ts';
import { tryAnswer } from '../../core/contracts/readAnswer.ts';
import { readDecimal } from '../../core/display/decimals.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { ExtraMarkings } from '../../editing/cables/ExtraMarkings.tsx';
import { listExtraMarkings, type TypedMarkings } from '../../editing/cables/listExtraMarkings.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { objectRoute } from '../../editing/objectRoute.ts';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { emptyMarking, TypedBundle } from './TypedBundle.ts';

interface Props {
  readonly projectId: string;
  readonly onSaved: () => void;
}

const DUCT_COUNT = { min: 1, max: 128, places: 0 };
const DIAMETER = { min: 0.001, max: 1000 };
const unmarked: TypedMarkings = {};

export function BundleForm({ projectId, onSaved }: Props) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const form = useVersionedForm({
    values: { designation: '', ductCount: 12, diameter: 7, note: '', markings: unmarked },
    numbers: { ductCount: DUCT_COUNT, diameter: DIAMETER },
    contract: TypedBundle,
    keptAs: `bundle-form:${projectId}/new`,
    write,
    send: (body, then) => write.mutate(createBundle(projectId, body), then),
    onSaved,
    nameOfCreated: ({ designation }) => designation,
    pathOfCreated: (answer) =>
      objectRoute(projectId, { kind: 'MicroductBundle', id: tryAnswer(Created, answer).data?.id }),
  });
  const { markings } = form.values;
  const ductCount = readDecimal(form.values.ductCount, DUCT_COUNT);
  return (
    <VersionedForm form={form}>
      <TextField
        label={t('reziz.designation')}
        {...form.text('designation')}
        required
        maxLength={200}
        autoComplete="off"
      />
      <DecimalField label={t('reziz.ductCount')} {...form.number('ductCount')} clamps required />
      <DecimalField label={t('reziz.diameter')} {...form.number('diameter')} required />
      <ExtraMarkings
        markings={listExtraMarkings(Number(ductCount) || 0, markings, emptyMarking)}
        nameDuct={(duct) => `${t('reziz.duct')} ${duct}`}
        isChecked={form.problem !== undefined}
        onChange={({ duct, ...marking }) => form.change({ markings: { ...markings, [duct]: marking } })}
      />
      <label>
        {t('description')}
        <TextArea {...form.text('note')} rows={3} maxLength={4000} />
      </label>
    </VersionedForm>
  );
}

const FoundBundle = MicroductBundle.pick({ id: true, designation: true, ductCount: true });

function createBundle(projectId: string, input: BundleInput) {
  const path = apiPath`/projects/${projectId}/bundles`;
  const { designation, ductCount } = input;
  const search = searchCreatedIn(
    queryKeys.reziz('bundleList', projectId, 'all', designation),
    withQuery(path, { search: designation }),
    FoundBundle,
    (row) => row.designation === designation && row.ductCount === ductCount,
  );
  return serverWrite<BundleInput>('POST', path, input, search);
}
