import { apiPath } from '../../core/api/apiPath.ts';
import { type PrepareSearch, searchAllIn, searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { readUserId } from '../../core/api/readUserId.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { Created } from '../../core/contracts/created.ts';
import {
  Project,
  type ProjectCreateInput,
  ProjectInput,
  ProjectUpdateInput,
} from '../../core/contracts/projects.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { UnknownOption } from '../../core/ui/UnknownOption.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { projectQuery } from './useProject.ts';

interface Props {
  /** The project to change. Without it, the form creates one. */
  readonly project?: Project;
  readonly onSaved: (projectId: string) => void;
  readonly onCancel?: () => void;
}

export function ProjectForm({ project, onSaved, onCancel }: Props) {
  const { t } = useTexts();
  const write = useServerWrite('project');
  const form = useVersionedForm({
    values: {
      name: project?.name ?? '',
      locality: project?.locality ?? '',
      description: project?.description ?? '',
      status: project?.status ?? 'ACTIVE',
    },
    version: project?.version,
    contract: project ? ProjectUpdateInput : ProjectInput,
    keptAs: `project-form:${project?.id ?? 'new'}`,
    write,
    send: (body, then) => write.mutate(project ? changeProject(project, body) : createProject(body), then),
    onSaved: (answer) => onSaved(readAnswer(Created, answer).id),
    nameOfCreated: ({ name }) => name,
    pathOfCreated: (answer) => `/projects/${readAnswer(Created, answer).id}`,
  });

  const optional = project ? '' : ` · ${t('projectCreation.optional')}`;
  return (
    <VersionedForm form={form} onCancel={onCancel}>
      <TextField
        label={t('projectName')}
        {...form.text('name')}
        required
        maxLength={200}
        autoComplete="off"
      />
      <TextField label={t('locality') + optional} {...form.text('locality')} maxLength={200} />
      <label>
        {t('description')}
        {optional}
        <TextArea {...form.text('description')} rows={3} maxLength={4000} />
      </label>
      {project ? (
        <label>
          {t('status')}
          <select {...form.text('status')}>
            <option value="ACTIVE">{t('active')}</option>
            <option value="ARCHIVED">{t('archived')}</option>
            <UnknownOption value={form.values.status} known={['ACTIVE', 'ARCHIVED']} />
          </select>
        </label>
      ) : (
        <p className="soft">{t('projectCreation.pdfLater')}</p>
      )}
    </VersionedForm>
  );
}

/**
 * If the same input is sent again, `settleWrite` reuses the first `requestId`, by which the server recognizes it.
 */
function createProject(input: ProjectInput) {
  const body = { ...input, requestId: crypto.randomUUID() };
  return serverWrite<ProjectCreateInput>('POST', apiPath`/projects`, body, searchNewProject(input));
}

function searchNewProject({ name, locality }: ProjectInput): PrepareSearch {
  return (cache, write) => {
    const key = queryKeys.projects(readUserId(cache) ?? '', 'navigation');
    const search = searchAllIn(
      readAllQuery(key, apiPath`/projects`, Project),
      (project) => project.name === name && project.locality === locality,
    );
    return search(cache, write);
  };
}

function changeProject({ id }: Project, input: ProjectInput | ProjectUpdateInput) {
  const outcome = searchChange(projectQuery(id));
  return serverWrite<ProjectInput | ProjectUpdateInput>('PATCH', apiPath`/projects/${id}`, input, outcome);
}
