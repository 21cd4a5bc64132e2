import { expect, test } from 'vitest'
import { handleCollapse, isFolderShown } from './folder_expansion.ts'

test('folders stay as the user left them', () => {
  handleCollapse({ dirId: 'd1', tempId: 'local1' }, false)
  handleCollapse({ dirId: '', tempId: 'local2' })
  handleCollapse({ dirId: 'd1', tempId: 'local1' })
  handleCollapse({ dirId: 'd1', tempId: 'local1' })
  expect([isFolderShown('d1'), isFolderShown('local2'), isFolderShown('d3')]).toEqual([false, true, undefined])
  expect(JSON.parse(localStorage.getItem('folderShowStatus') ?? '')).toEqual([
    ['d1', false],
    ['local2', true],
  ])
})
