import { z } from 'zod';
import { ProjectStatus } from './enumerations.ts';
import { note, pageOf, trimmedText, uuid, Version } from './fields.ts';

export const Project = z.object({
  id: uuid,
  name: z.string(),
  locality: z.string(),
  description: z.string().nullable(),
  status: ProjectStatus,
  updatedAt: z.string(),
  createdAt: z.string(),
  version: z.int(),
});
export type Project = z.infer<typeof Project>;

export const ProjectPage = pageOf(Project);
export type ProjectPage = z.infer<typeof ProjectPage>;

export const ProjectInput = z.strictObject({
  name: trimmedText(1, 200),
  locality: trimmedText(0, 200).default(''),
  description: note.default(null),
  status: ProjectStatus.default('ACTIVE'),
});
export type ProjectInput = z.infer<typeof ProjectInput>;

export const ProjectUpdateInput = ProjectInput.extend({ version: Version });
export type ProjectUpdateInput = z.infer<typeof ProjectUpdateInput>;

export const ProjectCreateInput = ProjectInput.extend({
  description: note.transform((description) => description || null).default(null),
  /** Made once per form: the same form sent again creates no second project. */
  requestId: uuid.optional(),
});
export type ProjectCreateInput = z.infer<typeof ProjectCreateInput>;
