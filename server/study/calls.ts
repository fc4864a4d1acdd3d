// The calls of the study area: tasks and their progress, exercises, exams, courses, the library, and the look at the face.
import { keepFile } from '../enterprise/files'
import { type Calls, Refusal } from '../http/call'
import { categories, categoryId, films, library } from './courseware'
import { answersOf, paper, sit } from './paper'
import { checkGates, examEnd, finished, isOver, isWithin, scoreOf, settle, studyOf, type Task, taskOf } from './record'

const idsOf = ({ STUDYTASK_ID, STAGESTUDENTRELATION_ID, STAGEEXAMPAPER_ID, STAGEEXAMSTATE }: Task) => ({ STUDYTASK_ID, STAGESTUDENTRELATION_ID, STAGEEXAMPAPER_ID, STAGEEXAMSTATE })
const wholePage = { totalPage: 1, currentPage: 1 }

function courseware(id = '') {
  const found = library.find(({ COURSEWAREID }) => COURSEWAREID === id)
  if (!found) throw new Refusal('课件不存在或已删除')
  return found
}

/** Pictures of these people match late, never, or not at all. */
const mismatchesOf: Record<string, number> = { 陈大勇: 2, 高磊: Infinity }

export const calls: Calls = {
  'app/stagestudentrelation/pageTaskByUser': ({ user }) => ({
    page: wholePage,
    varList: studyOf(user).tasks.map(task => ({
      ...idsOf(task), STUDY_NAME: task.STUDY_NAME, TRAINTYPENAME: '危险化学品', POSTTYPENAME: '操作岗位', PEIXUE_START_TIME: task.PEIXUE_START_TIME,
      PEIXUE_END_TIME: task.PEIXUE_END_TIME, STATE: task.STATE,
    })),
  }),
  'app/stagestudentrelation/pageTaskScoreByUser'({ user }) {
    const { tasks, exams } = studyOf(user)
    const varList = [...tasks, ...exams].filter(({ STAGEEXAMSTATE }) => STAGEEXAMSTATE !== '1').map(task => (
      { ...idsOf(task), STUDY_NAME: task.STUDY_NAME, EXAMNAME: task.EXAMNAME, PASSSCORE: task.PASSSCORE, STAGEEXAMSCORE: scoreOf(task) }))
    return { page: wholePage, varList, varListAll: varList }
  },
  'app/stagestudentrelation/pageDataByUser': ({ fields, user }) => ({
    page: wholePage,
    varList: studyOf(user).exams.filter(task => {
      const step = ['3', '4'].includes(task.STAGEEXAMSTATE) || examEnd(task) < Date.now() ? '4' : new Date(task.EXAMTIME).getTime() > Date.now() ? '1' : '2'
      return !fields.EXAMSTATE || fields.EXAMSTATE === step
    }).map(task => {
      const { STUDYTASK_ID: _, ...ids } = idsOf(task)
      return { ...ids, EXAMNAME: task.EXAMNAME, EXAMTIME: task.EXAMTIME, ANSWERSHEETTIME: task.ANSWERSHEETTIME, EXAMSTATE: task.EXAMSTATE, STAGEEXAMSCORE: scoreOf(task) }
    }),
  }),

  // Phones tell what their clocks say. It counts only if it is so, and nothing goes back.
  'app/studytask/updateTaskState'({ fields, user }) {
    const task = taskOf(user, 'STUDYTASK_ID', fields.STUDYTASK_ID)
    if (fields.STATE === '1' && task.STATE === 0 && isWithin(task)) task.STATE = 1
    if (fields.STATE === '2' && isOver(task)) task.STATE = 2
  },
  'app/stagestudentrelation/updateStudentState'({ fields, user }) {
    const task = taskOf(user, 'STAGESTUDENTRELATION_ID', fields.STAGESTUDENTRELATION_ID)
    const isExam = studyOf(user).exams.includes(task)
    if (fields.STAGEEXAMSTATE !== '4' || !(isExam ? examEnd(task) < Date.now() : isOver(task)) || !['1', '2'].includes(task.STAGEEXAMSTATE)) return
    task.STAGEEXAMSTATE = task.sittings.length ? '3' : '4'
  },
  'app/stageexampaper/updateExamState'({ fields, user }) {
    const task = taskOf(user, 'STAGEEXAMPAPER_ID', fields.STAGEEXAMPAPER_ID)
    if (fields.EXAMSTATE === '1' && new Date(task.EXAMTIME).getTime() <= Date.now()) task.EXAMSTATE = '1'
  },
  'app/stagestudentrelation/sign'({ fields, files, user }) {
    const task = taskOf(user, 'STAGESTUDENTRELATION_ID', fields.STAGESTUDENTRELATION_ID)
    if (!files.FFILE || fields.STAGEEXAMSTATE !== '2') throw new Refusal('缺少签名')
    if (!isWithin(task)) throw new Refusal('不在培训时间内')
    if (!['1', '2'].includes(task.STAGEEXAMSTATE)) throw new Refusal('该任务已结束')
    task.signature = keepFile(files.FFILE)
    task.STAGEEXAMSTATE = '2'
  },

  'app/stagestudentrelation/getMyTask'({ fields, user }) {
    const task = taskOf(user, 'STAGESTUDENTRELATION_ID', fields.STAGESTUDENTRELATION_ID)
    const rows = task.courseware.map(({ cover, questions: _, category: __, ...row }) => (
      { ...row, COURSEWARECAPTURE: cover, RESOURCETIME: '0', PLAYCOUNT: 0, ...task.progress[row.COURSEWAREID] }))
    return {
      pd: {
        ...idsOf(task), STUDY_NAME: task.STUDY_NAME, EXAMNAME: task.EXAMNAME, COURSEWARE_COUNT: rows.length, COMPLETE_COURSEWARE: String(finished(task)),
        STAGEEXAMSCORE: scoreOf(task), PASSSCORE: task.PASSSCORE, NUMBER_OF_EXAMINATIONS: task.NUMBER_OF_EXAMINATIONS, ksCount: task.sittings.length, IS_EXAM: '1',
        VIDEOLIST: rows.filter(({ COURSEWARETYPE }) => COURSEWARETYPE === '1'), DATALIST: rows.filter(({ COURSEWARETYPE }) => COURSEWARETYPE === '2'),
      },
    }
  },
  'app/audioOrVideo/getPlayInfo': ({ fields }) => films[fields.videoId ?? ''] ?? null,
  'app/coursestudyvideorecord/getVideoProgress': ({ fields, user }) =>
    ({ pd: taskOf(user, 'STUDYTASK_ID', fields.STUDYTASK_ID).progress[fields.VIDEOCOURSEWARE_ID ?? ''] ?? '' }),
  'app/coursestudyvideorecord/save'({ fields, user }) {
    const task = taskOf(user, 'STUDYTASK_ID', fields.STUDYTASK_ID)
    const studied = task.courseware.find(({ COURSEWAREID, CURRICULUMID }) => COURSEWAREID === fields.VIDEOCOURSEWARE_ID && CURRICULUMID === fields.CURRICULUM_ID)
    if (!studied) throw new Refusal('该任务不含此课件')
    if (task.STAGEEXAMSTATE === '1') throw new Refusal('请先签字')
    if (!Number.isFinite(Number(fields.RESOURCETIME || NaN))) throw new Refusal('缺少学习进度')
    const { PLAYCOUNT } = task.progress[studied.COURSEWAREID] ?? { PLAYCOUNT: 0 }
    const now = { RESOURCETIME: fields.RESOURCETIME!, PLAYCOUNT: PLAYCOUNT + Number(fields.IS_END === '1') }
    task.progress[studied.COURSEWAREID] = now
    return { pd: { COMPLETE_COURSEWARE: String(finished(task)), PLAYCOUNT: now.PLAYCOUNT } }
  },
  'app/user/compareFacePic'({ files, user }) {
    if (!files.FFILE?.content.length) throw new Refusal('没有收到照片')
    if (user.NAME === '马永刚') return { result: 'changed' }
    const study = studyOf(user)
    if (study.mismatches < (mismatchesOf[user.NAME] ?? 0)) {
      study.mismatches += 1
      return { result: 'error', msg: '未检测到人脸，请正对屏幕' }
    }
    study.mismatches = 0
  },

  'app/mycurriculum/countForStudyByCoursewareId': ({ fields }) => ({ pd: { COUNT: courseware(fields.COURSEWAREID).questions.length } }),
  'app/mycurriculum/findForStudyByCoursewareId': ({ fields }) => ({ pd: paper(courseware(fields.COURSEWAREID).questions, { isPractice: true }) }),
  'app/coursestudy/submit'({ fields, user }) {
    taskOf(user, 'STAGESTUDENTRELATION_ID', fields.STAGESTUDENTRELATION_ID)
    answersOf(courseware(fields.COURSEWAREID?.split(',')[0]).questions, fields)
  },

  'app/stageexampaper/getExam'({ fields, user }) {
    const task = taskOf(user, 'STAGEEXAMPAPER_ID', fields.STAGEEXAMPAPER_ID)
    checkGates(task)
    const { STAGEEXAMPAPER_ID, EXAMNAME, EXAMTIME, ANSWERSHEETTIME, questions } = task
    return { pd: { STAGEEXAMPAPER_ID, EXAMNAME, EXAMTIME, ANSWERSHEETTIME, ...paper(questions) } }
  },
  'app/stageexam/submit'({ fields, user }) {
    const task = taskOf(user, 'STAGESTUDENTRELATION_ID', fields.STAGESTUDENTRELATION_ID)
    const known = task.sittings.find(({ begun }) => begun === fields.EXAMTIMEBEGIN)
    if (known) return { pd: { EXAMSCORE: known.score } }
    checkGates(task)
    const { score } = sit(task.questions, task.sittings, fields, fields.EXAMTIMEBEGIN)
    settle(task)
    return { pd: { EXAMSCORE: score } }
  },
  'app/stageexam/findResult'({ fields, user }) {
    const { EXAMNAME, questions, sittings } = taskOf(user, 'STAGEEXAMPAPER_ID', fields.STAGEEXAMPAPER_ID)
    const sitting = sittings.at(-1)
    if (!sitting) throw new Refusal('没有考试记录')
    return { pd: { EXAMNAME, EXAMTIMEBEGIN: sitting.begun, ...paper(questions, { sitting }) } }
  },

  'app/mycurriculum/pageDataByUser': ({ fields, user }) => ({
    page: wholePage,
    varList: studyOf(user).courses.filter(({ STUDYSTATE }) => !fields.STUDYSTATE || STUDYSTATE === fields.STUDYSTATE).map(({ questions: _, sittings: __, ...course }) => course),
  }),
  'app/coursepapers/findByCurriculumExam'({ fields, user }) {
    const course = studyOf(user).courses.find(({ CURRICULUM_ID }) => CURRICULUM_ID === fields.CURRICULUMID)
    if (!course) throw new Refusal('该课程没有试卷')
    // A paper needn't bring more than this; a sheet does.
    const { QUESTIONSCORE: _, EXAMSCORE: __, QUESTIONNUM: ___, ...exam } = paper(course.questions)
    return { pd: { EXAMNAME: `${course.CURRICULUMNAME}考试`, ANSWERSHEETTIME: '5', ...exam } }
  },
  'app/courseexam/submit'({ fields, user }) {
    const course = studyOf(user).courses.find(({ COURSESTUDENTRELATION_ID }) => COURSESTUDENTRELATION_ID === fields.COURSESTUDENTRELATION_ID)
    if (!course) throw new Refusal('没有找到该课程')
    if (fields.CURRICULUMID !== course.CURRICULUM_ID || !fields.EXAMSCORE || fields.QUESTIONNUM === undefined) throw new Refusal('答卷不完整')
    const known = course.sittings.find(({ begun }) => begun === fields.EXAMTIME)
    const { score } = known ?? sit(course.questions, course.sittings, fields, fields.EXAMTIME)
    if (!known) Object.assign(course, { COURSEEXAMSCORE: String(score), STUDYSTATE: score >= 60 ? '3' : '2' })
    return { pd: { EXAMSCORE: score } }
  },

  'app/tempstudy/list': ({ user }) => ({ page: wholePage, varList: studyOf(user).temporary }),
  'app/tempstudy/edit'({ fields, user }) {
    const item = studyOf(user).temporary.find(({ TEMPSTUDYUSERS_ID }) => TEMPSTUDYUSERS_ID === fields.TEMPSTUDYUSERS_ID)
    if (!item) throw new Refusal('没有找到该学习任务')
    item.STUDY_STATUS = '1'
  },
  'app/courseware/getVideoCourseware'({ fields }) {
    const { COURSEWAREFILES: VIDEOFILES, COURSEWARENAME } = courseware(fields.VIDEOCOURSEWARE_ID)
    return { pd: { VIDEOFILES, COURSEWARENAME } }
  },
  'app/studysection/goEdit'({ fields }) {
    const { COURSEWAREFILES: FILEPATH, COURSEWARENAME: TITLE } = courseware(fields.STUDYSECTION_ID)
    return { pd: { TITLE, FILEPATH } }
  },

  'dictionaries/getLevelsByCourseware': ({ fields: { COURSEWARETYPE: type = '' } }) =>
    ({ list: (categories[type] ?? []).map(NAME => ({ DICTIONARIES_ID: categoryId(type, NAME), NAME })) }),
  'app/courseware/list': ({ fields }) => ({
    page: wholePage,
    varList: library.filter(({ COURSEWARETYPE, category }) => COURSEWARETYPE === fields.COURSEWARETYPE && category === fields.POSTTYPE)
      .map(({ COURSEWAREID, COURSEWARENAME, COURSEWAREINTRODUCE, COURSEWARETYPE, COURSEWAREFILES, cover }) => ({
        COURSEWARENAME, COURSEWAREINTRODUCE, ...COURSEWARETYPE === '1'
          ? { VIDEOCOURSEWARE_ID: COURSEWAREID, VIDEOFILES: COURSEWAREFILES, VIDEOCAPTURE: films[COURSEWAREFILES]?.COVERURL ?? '' }
          : { DATACOURSEWARE_ID: COURSEWAREID, COURSEWAREFILES, COURSEWARECAPTURE: cover },
      })),
  }),
}
