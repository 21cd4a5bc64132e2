/** What the assistant's own tools ask for, beside the permissions that the agent server knows. */
export const OWN_PERMISSIONS = {
  delete: 'strivo_delete',
  upload: 'strivo_upload',
  memory: 'strivo_memory',
} as const
